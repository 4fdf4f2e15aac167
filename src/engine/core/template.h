// Templates (prefabs): trees of objects written as text, to be copied into the scenes.
//
//   <object name="Chest" layer="Default">
//     <BoxCollider size="1 1 1"/>
//     <ChestInteractiveObject lid="lid"/>
//     <object name="lid" position="0 0.4 0"> <Model mesh="chest-lid"/> </object>
//   </object>
//
// An element is a component of the object around it, or a child <object>; an attribute is a
// described field. A reference takes the path of its target ("lid", "left/hand", "." for itself);
// one that stays empty binds to the descendant that has the field's name. <object template="Torch">
// starts as a copy of another template; what stands inside changes it: a component or child that
// is there already is changed, another one is added.
//
// A template may also be a folder, made of all the files in it, so that each part of the game
// brings its own. They hold any number of <object> elements with an `order` that sorts them over
// all the files, and a `parent`, which is a path that begins at an object of any file. One has no
// parent:
//
//   <view> <object name="clock" parent="Gameplay/readOuts" order="20"> ... </object> </view>
//
// An object's layer also applies to the objects below it, unless they name a layer of their own.
#pragma once

#include "engine/core/object.h"
#include "engine/core/resources.h"

namespace engine {

class Template : public Resource {
 public:
  static constexpr std::string_view Extensions = ".xml";
  static std::shared_ptr<Template> FromFile(const std::string& file);
  static std::shared_ptr<Template> FromFolder(std::string_view path);
  /// Parses a template from text. `name` is the file name for error messages.
  static std::shared_ptr<Template> FromText(std::string_view text, const std::string& name);
  ~Template() override;

  /// The object tree that instances are copied from. Changes to it show in later copies only.
  Object& Prototype() const { return *prototype_; }
  template <class T>
  T* Get() const {
    return prototype_->Get<T>();
  }
  /// The number of errors in the template's text. Each was logged with file and line.
  int Problems() const { return problems_; }

 private:
  Ref<Object> prototype_;
  int problems_ = 0;
};

Object& Instantiate(const Template& original, Object* parent = nullptr);
/// Instantiates a template by its path. Logs an error and returns null if there is no such
/// template.
Object* Instantiate(std::string_view templatePath, Object* parent = nullptr);

}  // namespace engine
