namespace RibbonRoom;

public static partial class BackendApiModels
{
    /// <summary>The request to sign in, to create an account or to report that the player has reached a new level.</summary>
    public sealed class SigninRequest
    {
        public string corvane_id = "";
        public string password = "";
        public int level;
        public bool is_tester;
        public int xp;
        public string kdw = "";
    }

    /// <summary>The request to update the account. If it contains a name, the player is renamed.</summary>
    public sealed class AccountUpdateRequest
    {
        public string corvane_id = "";
        public string password = "";
        public bool is_tester;
        public string? display_name;
    }

    public sealed class ProfileRequest
    {
        public string corvane_id = "";
        public string password = "";
    }

    /// <summary>The player's account in a response of the backend.</summary>
    public sealed class AccountResponse
    {
        public string? corvane_id;
        public string? token;
        public string? display_name;
        public string? country_code;
        public string? country;
        public int level;
        public bool is_blocked;
        public bool is_tester;
        public int rank;
        public int rank_country;
    }

    public sealed class ProfileResponse
    {
        public int rank;
        public int rank_country;
        public bool has_coupons;
    }

    public sealed class LeaderboardResponse
    {
        public List<LeaderboardPlayer>? items;
    }

    public sealed class LeaderboardPlayer
    {
        public string id = "";
        public string display_name = "";
        public string country_code = "";
        public string country = "";
        public int level;
    }

    /// <summary>Returns the account's password. Only the backend and this installation know it.</summary>
    public static string GetAccountPassword(string deviceId) => GeneralUtils.ComputeMd5Hash(deviceId + BuildConfig.Instance.BackendSecret);

    /// <summary>Returns the id that other players see. The device id cannot be derived from it.</summary>
    public static string GetPublicPlayerId(string deviceId) => GeneralUtils.ComputeMd5Hash(deviceId).ToLowerInvariant();
}
