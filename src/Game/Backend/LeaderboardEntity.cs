using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

public sealed partial class LeaderboardEntity
{
    public string old_display_name = "";
    public bool is_display_name_changed;
    public bool is_temp_name_setted;
    public string corvane_id = "";
    public bool use_new_leaderboard;

    /// <summary>The URL of the backend that issued the token. Other backends do not accept this token.</summary>
    public string token_address = "";
    public string display_name = "";
    public string country_code = "";
    public string country = "";
    public int rank;
    public int rank_country;
    public bool is_blocked;
    public bool is_tester;
    public List<LeaderboardPlayer>? leaderboard_items;
    public List<LeaderboardPlayer>? country_leaderboard_items;

    // The token and the key are secret. They are saved in a separate file that only the user's account on this computer can read.
    [JsonIgnore]
    public string token = "";

    [JsonIgnore]
    public string password = "";

    /// <summary>A random key that was created on this device. It proves the player's identity if there is no token.</summary>
    [JsonIgnore]
    public string key = "";

    // Older versions saved the token and the key unencrypted together with the other values of this class. They are still read from there.
    [JsonProperty("token")]
    private string LegacyToken
    {
        set => token = value ?? "";
    }

    [JsonProperty("password")]
    private string LegacyPassword
    {
        set => password = value ?? "";
    }

    public bool IsAccountCreated() => token != "";

    [JsonIgnore]
    public bool AreLeaderboardsLoaded => leaderboard_items != null && country_leaderboard_items != null;

    public string GetPasswordHash() => GetAccountPassword(password);

    public int GetRank(bool isCountryRank) => isCountryRank ? rank_country : rank;

    public void UpdateFromAccountResponse(AccountResponse response, bool updateRank)
    {
        if (!string.IsNullOrEmpty(response.token))
            token = response.token;
        if (!string.IsNullOrEmpty(response.country_code))
            (country, country_code) = (response.country ?? "", response.country_code);
        (is_blocked, is_tester) = (response.is_blocked, response.is_tester);
        if (!string.IsNullOrEmpty(response.display_name))
            display_name = response.display_name;
        if (updateRank)
            (rank, rank_country) = (response.rank, response.rank_country);
    }

    public void SetChosenName(string name)
    {
        if (!is_display_name_changed)
            EventBus<AnalyticsEvents.LeaderboardJoined>.Raise(new(name));
        (old_display_name, display_name) = (display_name, name);
        is_display_name_changed = is_temp_name_setted = true;
        foreach (var row in GetCurrentPlayerRows())
            row.display_name = name;
    }

    public void SetRanks(ProfileResponse profile) => (rank, rank_country) = (profile.rank, profile.rank_country);
}
