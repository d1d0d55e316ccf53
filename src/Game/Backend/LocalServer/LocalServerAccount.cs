using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>What the town keeps of a player.</summary>
public sealed class LocalServerAccount
{
    /// <summary>The id under which others see her.</summary>
    public string public_id = "";
    public string salt = "";

    /// <summary>Older versions of the game open the account with the password.</summary>
    public string password_hash = "";

    /// <summary>Of the key that the last sign-in has shown; nothing for an account from before there were keys, which takes the first.</summary>
    public string? key_hash;
    public string display_name = "";
    public int level = 1;
    public bool is_tester;

    /// <summary>In Unix milliseconds. The neighbours' levels follow from it, so that no wrong clock lifts them for good.</summary>
    public long created;
    public List<CouponDTO> coupons = [];

    /// <summary>The file that she shares with her other devices, by her last login.</summary>
    public string save = "";

    /// <summary>
    /// The shared files that are hers to delete, also after unlinking: her game has gone into them. A login that only finds one may be that of a
    /// visitor who never heard the answer. Nothing for an account from before they were kept, which owns the one that it shares.
    /// </summary>
    public HashSet<string>? own_saves;

    [JsonIgnore]
    public HashSet<string> OwnSaves => own_saves ??= [save];

    /// <summary>Lets the holder act as this player; it follows from what is kept, so an answer that got lost can be given again.</summary>
    [JsonIgnore]
    public string Token => Hash(password_hash, "token");

    public static LocalServerAccount Create(string password, int level, long now)
    {
        var salt = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        return new()
        {
            salt = salt,
            password_hash = Hash(salt, password),
            level = level,
            created = now,
            own_saves = [],
        };
    }

    public bool IsValidToken(string token) => AreEqual(token, Token);

    public bool IsValidKey(string key) => key != "" && (key_hash == null || AreEqual(Hash(salt, key), key_hash));

    public void SetKey(string key) => key_hash = Hash(salt, key);

    private static bool AreEqual(string text, string other) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(text), Encoding.UTF8.GetBytes(other));

    private static string Hash(string salt, string text) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(salt), Encoding.UTF8.GetBytes(text)));
}
