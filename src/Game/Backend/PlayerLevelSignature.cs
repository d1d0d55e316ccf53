/*
 * Packs a level, its XP and the XP range into a Base64 text that ends in a keyed hash, and later
 * checks such a text against the level and XP a caller reports. Both directions hash the same
 * colon-joined claim through ComputeHash, so field order and separator must stay equal in Create
 * and IsValid.
 */
using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>
/// Creates and checks signatures of the player's level. A signature proves to the backend that the game sent the level and that the XP
/// matches it.
/// </summary>
public static class PlayerLevelSignature
{
    /// <summary>
    /// xpRange needs at least two elements, lowest XP first. Level 7 with 120 XP in the range 100
    /// to 200 gives the claim 7:120:100:200, and the hash follows as a fifth field.
    /// </summary>
    public static string Create(int level, int xp, int[] xpRange, string secret)
    {
        var claim = $"{level}:{xp}:{xpRange[0]}:{xpRange[1]}";
        return Convert.ToBase64String(Encoding.UTF8.GetBytes($"{claim}:{ComputeHash(claim, secret)}"));
    }

    public static bool IsValid(string signature, int level, int xp, string secret)
    {
        // Base64 decodes to fewer bytes than it has characters, so this buffer is large enough;
        // length tells how much of it was filled.
        var bytes = new byte[signature.Length];
        if (!Convert.TryFromBase64String(signature, bytes, out var length))
            return false;
        var parts = Encoding.UTF8.GetString(bytes, 0, length).Split(':');
        if (parts is not [var signedLevel, var signedXp, var minXpText, var maxXpText, var hash])
            return false;
        // Compared as text, so a signed 07 does not match level 7.
        if (signedLevel != $"{level}" || signedXp != $"{xp}")
            return false;
        if (!int.TryParse(minXpText, out var minXp) || !int.TryParse(maxXpText, out var maxXp))
            return false;
        // The upper bound is raised when the range is narrower than the XP that may be added to
        // the level's start; otherwise such a report would fall outside it.
        var maxReportedXp = Math.Max(maxXp, minXp + BackendAccountController.XpAddedToLevelStartForBackend);
        if (xp < minXp || xp > maxReportedXp)
            return false;
        // Hashing the four received fields also covers the XP range, which the caller doesn't pass
        // in.
        var expectedHash = ComputeHash(string.Join(':', parts[..4]), secret);
        return CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(hash), Encoding.UTF8.GetBytes(expectedHash));
    }

    private static string ComputeHash(string signedText, string secret) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(signedText)));
}
