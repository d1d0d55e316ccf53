namespace RibbonRoom;

public static partial class ApiModels
{
    /// <summary>Signs in, creates an account or reports a new level.</summary>
    public sealed class SigninRequest
    {
        public string corvane_id = "";
        public string password = "";
        public int level;
        public bool is_tester;
        public int xp;
        public string kdw = "";
    }

    /// <summary>With a name it renames the player.</summary>
    public sealed class UpdateRequest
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

    /// <summary>The account as the backend knows it.</summary>
    public sealed class LoginResponse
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
        public List<LeaderboardItem>? items;
    }

    /// <summary>A row of a board.</summary>
    public sealed class LeaderboardItem
    {
        public string id = "";
        public string display_name = "";
        public string country_code = "";
        public string country = "";
        public int level;
    }

    /// <summary>Only the backend and this installation can derive it.</summary>
    public static string GetPassword(string deviceId) => GeneralUtils.CreateMD5(deviceId + BuildConfig.Instance.BackendSecret);

    /// <summary>The id under which others see a player; it gives nothing away.</summary>
    public static string GetPublicId(string deviceId) => GeneralUtils.CreateMD5(deviceId).ToLowerInvariant();
}
