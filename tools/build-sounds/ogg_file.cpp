/*
 * Encodes samples in memory as Ogg Vorbis and writes them to a file. The data passes through three
 * stages: the encoder turns samples into blocks, blocks become packets, and the stream gathers
 * packets into pages, which are written out. Each stage is emptied before more samples go in.
 */
#include "ogg_file.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <fstream>

// The length of `left` counts for both channels, so a `right` that isn't empty must be at least as
// long.
bool WriteOgg(const std::string& file, const Signal& left, const Signal& right, float quality) {
  std::ofstream out(file, std::ios::binary);
  vorbis_info info;
  vorbis_comment comment;
  vorbis_dsp_state encoder;
  vorbis_block block;
  ogg_stream_state stream;
  ogg_packet packet;
  ogg_page page;
  auto write = [&] {
    out.write(reinterpret_cast<char*>(page.header), page.header_len);
    out.write(reinterpret_cast<char*>(page.body), page.body_len);
  };

  int channels = right.empty() ? 1 : 2;
  vorbis_info_init(&info);
  vorbis_encode_init_vbr(&info, channels, Rate, quality);
  vorbis_comment_init(&comment);
  vorbis_analysis_init(&encoder, &info);
  vorbis_block_init(&encoder, &block);
  ogg_stream_init(&stream, 1);  // a fixed serial number, so that equal sounds give equal files

  ogg_packet heads[3];
  vorbis_analysis_headerout(&encoder, &comment, &heads[0], &heads[1], &heads[2]);
  // A decoder needs the three headers first. Flushing them ends their page, as the sound must
  // begin on a new one.
  for (auto& head : heads) ogg_stream_packetin(&stream, &head);
  while (ogg_stream_flush(&stream, &page)) write();

  // `count` starts at 1 only to enter the loop. 10000 samples go in as 4096, 4096, 1808 and
  // finally 0.
  for (std::size_t at = 0, count = 1; count > 0; at += count) {
    count = std::min<std::size_t>(4096, left.size() - at);
    if (count) {
      float** buffer = vorbis_analysis_buffer(&encoder, int(count));
      std::copy_n(&left[at], count, buffer[0]);
      if (channels == 2) std::copy_n(&right[at], count, buffer[1]);
    }
    vorbis_analysis_wrote(&encoder, int(count));  // 0 marks the end of the signal
    while (vorbis_analysis_blockout(&encoder, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      while (vorbis_bitrate_flushpacket(&encoder, &packet)) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page)) write();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page)) write();

  // Clears in reverse order, because the encoder refers to `info` until the end.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&encoder);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return bool(out.flush());
}
