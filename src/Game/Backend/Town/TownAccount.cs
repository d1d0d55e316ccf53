using System.Security.Cryptography;
using System.Text;

namespace VevazAzovaz.Backend;

/// <summary>What the town keeps of a player.</summary>
public sealed class TownAccount
{
    public string salt = "";
    public string password_hash = "";
    public string display_name = "";
    public int level = 1;

    /// <summary>In Unix milliseconds. The neighbours' levels follow from it, so that no wrong clock lifts them for good.</summary>
    public long created;

    /// <summary>Lets the holder act as this player; it follows from what is kept, so an answer that got lost can be given again.</summary>
    [JsonIgnore]
    public string Token => Hash(password_hash, "token");

    public static TownAccount Create(string password, long now)
    {
        var salt = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        return new()
        {
            salt = salt,
            password_hash = Hash(salt, password),
            created = now,
        };
    }

    public bool Accepts(string password) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Hash(salt, password)), Encoding.UTF8.GetBytes(password_hash));

    private static string Hash(string salt, string text) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(salt), Encoding.UTF8.GetBytes(text)));
}
