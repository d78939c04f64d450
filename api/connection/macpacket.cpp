#include "api/connection/macpacket.h"

static constexpr unsigned char version = 1;

vector<unsigned char> MacPacket::encode() const {
    vector<unsigned char> packet{version, type};
    packet.insert(packet.end(), source.begin(), source.end());
    packet.insert(packet.end(), destination.begin(), destination.end());
    for (unsigned byte :
         {link, link >> 8, 0x0Fu, 0x90u, sequence >> 24, sequence >> 16, sequence >> 8, sequence})
        packet.push_back(static_cast<unsigned char>(byte));
    packet.insert(packet.end(), payload.begin(), payload.end());
    return packet;
}

bool MacPacket::decode(const unsigned char* packet, unsigned size) {
    if (size < headerSize || packet[0] != version) return false;
    type = packet[1];
    source.assign(packet + 2, packet + 8);
    destination.assign(packet + 8, packet + 14);
    link = packet[14] | packet[15] << 8;
    sequence = unsigned(packet[18]) << 24 | packet[19] << 16 | packet[20] << 8 | packet[21];
    payload.assign(packet + headerSize, packet + size);
    return true;
}
