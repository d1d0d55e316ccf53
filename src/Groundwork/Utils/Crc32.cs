/*
 * Computes the checksum bit by bit, lowest bit first, without a lookup table.
 */
namespace Groundwork;

public static class Crc32
{
    /// <summary>Returns the checksum that ZIP files use.</summary>
    public static int Compute(ReadOnlySpan<byte> data)
    {
        uint crc = uint.MaxValue;
        foreach (byte value in data)
        {
            crc ^= value;
            for (int bit = 0; bit < 8; bit++)
                crc = (crc >> 1) ^ ((crc & 1) * 0xEDB88320);
        }
        // Empty data gives 0, the complement of the initial value.
        return (int)~crc;
    }
}
