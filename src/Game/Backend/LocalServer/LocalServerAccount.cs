using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>The data that the local server saves for a player.</summary>
public sealed class LocalServerAccount
{
    /// <summary>The id that other players see.</summary>
    public string public_id = "";
    public string salt = "";

    /// <summary>Older versions of the game sign in with this password.</summary>
    public string password_hash = "";

    /// <summary>
    /// The hash of the key that the game sent with the last sign-in. An old account without a key accepts any key at the next sign-in.
    /// </summary>
    public string? key_hash;
    public string display_name = "";
    public int level = 1;
    public bool is_tester;

    /// <summary>
    /// The time at which the account was created, in Unix milliseconds. The levels of the leaderboard bots are computed from it.
    /// </summary>
    public long created;
    public List<CouponDTO> coupons = [];

    /// <summary>The name of the file with the save that the player shares with other devices.</summary>
    public string save = "";

    /// <summary>
    /// The files of the shared saves that contain this player's progress. The player may delete them even after unlinking. If a login links
    /// an existing save, its file is added only at the player's next upload, because the response to the login can get lost. Null for an
    /// older account, which owns the save that it shares.
    /// </summary>
    public HashSet<string>? own_saves;

    [JsonIgnore]
    public HashSet<string> SaveFilesPlayerCanDelete => own_saves ??= [save];

    /// <summary>The token is computed from saved values, so the server can send the same token again if a response was lost.</summary>
    [JsonIgnore]
    public string Token => ComputeSaltedHash(password_hash, "token");

    public static LocalServerAccount Create(string password, int level, long nowMs)
    {
        var salt = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        return new()
        {
            salt = salt,
            password_hash = ComputeSaltedHash(salt, password),
            level = level,
            created = nowMs,
            own_saves = [],
        };
    }

    /// <summary>Links a shared save. The player may still delete the saves that were linked before.</summary>
    public void LinkCloudSave(string file)
    {
        // Accounts from older versions have no list yet. For them, the list starts with the previous shared save.
        own_saves ??= [save];
        save = file;
    }

    public bool IsValidToken(string token) => AreEqualInFixedTime(token, Token);

    public bool IsValidAccountKey(string key) =>
        key != "" && (key_hash == null || AreEqualInFixedTime(ComputeSaltedHash(salt, key), key_hash));

    public void SetAccountKey(string key) => key_hash = ComputeSaltedHash(salt, key);

    private static bool AreEqualInFixedTime(string text, string other) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(text), Encoding.UTF8.GetBytes(other));

    private static string ComputeSaltedHash(string salt, string text) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(salt), Encoding.UTF8.GetBytes(text)));
}
