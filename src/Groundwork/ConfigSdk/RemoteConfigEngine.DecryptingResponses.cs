/*
 * Provides decryption and decompression as two independent steps. Decrypt returns text while
 * DecompressGzip takes bytes, so a caller that chains them has to convert the result in between.
 */
using System.IO.Compression;

namespace ConfigSdk;

// Decodes an encrypted response: the features are compressed with gzip, encoded in Base64 and encrypted with AES.
public sealed partial class RemoteConfigEngine
{
    public static string Decrypt(byte[]? cipherText, byte[]? key, byte[]? iv)
    {
        // Empty arrays are rejected in the same way as null.
        if (cipherText is null or [])
            throw new ArgumentNullException(nameof(cipherText));
        if (key is null or [])
            throw new ArgumentNullException(nameof(key));
        if (iv is null or [])
            throw new ArgumentNullException(nameof(iv));
        return AesEncryption.Decrypt(cipherText, key, iv);
    }

    public static string DecompressGzip(byte[] compressedData)
    {
        try
        {
            using var reader = new StreamReader(new GZipStream(new MemoryStream(compressedData), CompressionMode.Decompress));
            return reader.ReadToEnd();
        }
        catch (InvalidDataException failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.DecompressGzip, "Error during decompression: ", failure);
            // Thrown again so that the caller does not continue without the decompressed text.
            throw;
        }
    }
}
