/*
 * Turns text into Base64 of AES-CBC cipher text and back, with a key and IV read from the app
 * settings on every default call, so text written under one pair of settings can only be read
 * while both stay the same.
 */
using System.Security.Cryptography;
using System.Text;

namespace ConfigSdk;

/// <summary>Encrypts the config cache. This only hides upcoming events from a casual look.</summary>
public static class AesEncryption
{
    private static byte[] DefaultKey => Encoding.UTF8.GetBytes(AppSettings.Get("VeskCacheKey"));
    private static byte[] DefaultIv => Encoding.UTF8.GetBytes(AppSettings.Get("VeskCacheIv"));

    public static string Encrypt(string plainText) => Convert.ToBase64String(Encrypt(plainText, DefaultKey, DefaultIv));

    /// <summary>
    /// Text that isn't Base64 throws FormatException and a failed decryption
    /// CryptographicException; LoadEncryptedFile reports both as a damaged file.
    /// </summary>
    public static string Decrypt(string encryptedText) => Decrypt(Convert.FromBase64String(encryptedText), DefaultKey, DefaultIv);

    public static byte[] Encrypt(string plainText, byte[] key, byte[] iv)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return aes.EncryptCbc(Encoding.UTF8.GetBytes(plainText), iv);
    }

    public static string Decrypt(byte[] cipherText, byte[] key, byte[] iv)
    {
        using var aes = Aes.Create();
        aes.Key = key;
        return Encoding.UTF8.GetString(aes.DecryptCbc(cipherText, iv)).TrimStart('\uFEFF');
    }
}
