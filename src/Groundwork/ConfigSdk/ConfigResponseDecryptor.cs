/*
 * Turns a response from the service into parsed JSON in three phases: AES decryption, gzip
 * decompression and parsing. DecryptConfigDefinitions takes the payload apart and passes the
 * result of each phase to the next. Each phase runs through ConfigFetchPhaseNotifier, so listeners
 * can follow the progress. A failure stops the chain and reaches the caller as an exception.
 */
using System.IO.Compression;
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>Decodes an encrypted response: the configs are compressed with gzip, encoded in Base64 and encrypted with AES.</summary>
public static class ConfigResponseDecryptor
{
    /// <param name="payload">The initialization vector, a dot, and the encrypted configs.</param>
    public static JToken DecryptConfigDefinitions(string payload, string decryptionKey)
    {
        // A limit of 2 splits at the first dot only. A second dot would stay in the last part and
        // make its Base64 decoding throw.
        var parts = payload.Split('.', 2).Select(Convert.FromBase64String).ToArray();
        var initializationVector = parts[0];
        // Without a dot there is only one part, so this is null and Decrypt throws.
        var encryptedFeatures = parts.ElementAtOrDefault(1);
        var key = Convert.FromBase64String(decryptionKey);
        var compressedBase64 = ConfigFetchPhaseNotifier.RunPhaseAndNotify(ConfigFetchPhase.EncryptedDecryptData, "Decrypt", () =>
            Decrypt(encryptedFeatures, key, initializationVector)
        );
        // The decrypted text is itself Base64, so it is decoded again before decompression, within
        // the timed phase.
        var json = ConfigFetchPhaseNotifier.RunPhaseAndNotify(ConfigFetchPhase.EncryptedDecompressedText, "DecompressGzip", () =>
            DecompressGzip(Convert.FromBase64String(compressedBase64))
        );
        return ConfigFetchPhaseNotifier.RunPhaseAndNotify(ConfigFetchPhase.EncryptedParseFeatures, "Parse decompressedText", () =>
            ConfigJsonConverter.Parse(json)
        );
    }

    public static string Decrypt(byte[]? cipherText, byte[]? key, byte[]? iv)
    {
        // The pattern also matches an empty array, which therefore throws ArgumentNullException
        // too.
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
            // Reported here and then rethrown, because the caller has no JSON to continue with.
            ConfigLogger.LogAndReportError(ConfigError.DecompressGzip, "Error during decompression: ", failure);
            throw;
        }
    }
}
