/*
 * Packs a level, its experience and two experience bounds into Base64 text together with an
 * HMAC-SHA256 of them, and checks such text. Create and IsValid must use the same field order,
 * separator and secret, or the hashes differ. The bounds travel inside the signature, so IsValid
 * reads them from there and does not take them as a parameter.
 */
using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>Shows the backend that a level was reported by the game, and that its experience fits it.</summary>
public static class LevelSignature
{
    public static string Create(int level, int xp, int[] bounds, string secret)
    {
        var claim = $"{level}:{xp}:{bounds[0]}:{bounds[1]}";
        return Convert.ToBase64String(Encoding.UTF8.GetBytes($"{claim}:{ComputeHash(claim, secret)}"));
    }

    public static bool IsValid(string signature, int level, int xp, string secret)
    {
        // Base64 text is longer than the bytes it encodes, so this buffer is large enough.
        var bytes = new byte[signature.Length];
        if (
            !Convert.TryFromBase64String(signature, bytes, out var length)
            || Encoding.UTF8.GetString(bytes, 0, length).Split(':') is not { Length: 5 } parts
        )
            return false;
        // The fields are level, experience, lower bound, upper bound and hash.
        return int.TryParse(parts[2], out var least)
            && int.TryParse(parts[3], out var most)
            && (parts[0], parts[1]) == ($"{level}", $"{xp}")
            && xp >= least
            && xp <= Math.Max(most, least + LeaderboardController.ReportedXpAboveLevelStart)
            && CryptographicOperations.FixedTimeEquals(
                Encoding.UTF8.GetBytes(parts[4]),
                Encoding.UTF8.GetBytes(ComputeHash(string.Join(':', parts[..4]), secret))
            );
    }

    private static string ComputeHash(string claim, string secret) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(claim)));
}
