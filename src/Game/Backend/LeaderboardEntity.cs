using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>The player's leaderboard account and the leaderboards that were fetched last.</summary>
public sealed partial class LeaderboardEntity
{
    public string old_display_name = "";
    public bool is_display_name_changed;
    public bool is_temp_name_setted;
    public string corvane_id = "";
    public bool use_new_leaderboard;

    /// <summary>The URL of the backend that issued the token. The token is not valid for other backends.</summary>
    public string token_address = "";
    public string display_name = "";
    public string country_code = "";
    public string country = "";
    public int rank;
    public int rank_country;
    public bool is_blocked;
    public bool is_tester;
    public List<LeaderboardItem>? leaderboard_items;
    public List<LeaderboardItem>? country_leaderboard_items;

    // The secrets are saved in a separate file that only the user account of the operating system can read.
    [JsonIgnore]
    public string token = "";

    [JsonIgnore]
    public string password = "";

    /// <summary>A random key that was created on this device. It identifies the player to the backend when there is no token.</summary>
    [JsonIgnore]
    public string key = "";

    // Older versions saved the secrets unencrypted in this file.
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

    public bool IsUserCreated() => token != "";

    [JsonIgnore]
    public bool HasLeaderboards => leaderboard_items != null && country_leaderboard_items != null;

    public string GetKdwHeader() => GetPassword(password);

    public string GetOwnRowId() => use_new_leaderboard || !ApiConfig.IsBackendConfigured ? GetPublicId(corvane_id) : corvane_id;

    public bool IsOwnRow(string id) => id != "" && id == GetOwnRowId();

    public int GetRank(bool isCountry) => isCountry ? rank_country : rank;

    public void UpdateAccount(LoginResponse response, bool updateRank)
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
            EventBus<ReportEvents.LeaderboardJoined>.Raise(new(name));
        (old_display_name, display_name) = (display_name, name);
        is_display_name_changed = is_temp_name_setted = true;
        foreach (var row in GetOwnRows())
            row.display_name = name;
    }

    public void SetLeaderboardProfile(ProfileResponse profile) => (rank, rank_country) = (profile.rank, profile.rank_country);

    public void SetLeaderboard(List<LeaderboardItem> rows, int level) => leaderboard_items = InsertOwnRow(rows, rank, level);

    public void SetCountryLeaderboard(List<LeaderboardItem> rows, int level) =>
        country_leaderboard_items = InsertOwnRow(rows, rank_country, level);

    private IEnumerable<LeaderboardItem> GetOwnRows() =>
        (leaderboard_items ?? []).Concat(country_leaderboard_items ?? []).Where(row => IsOwnRow(row.id));

    // Replaces the player's own row, because the server's row may be older than the data on this device.
    private List<LeaderboardItem> InsertOwnRow(List<LeaderboardItem> rows, int place, int level)
    {
        var rowCount = rows.Count;
        if (rowCount == 0 || place <= 0)
            return rows;
        var wasListed = rows.RemoveAll(row => IsOwnRow(row.id)) > 0;
        var lastVisiblePlace = wasListed ? rows.Count + 1 : rowCount;
        if (place > lastVisiblePlace)
            return rows;
        rows.Insert(place - 1, CreateOwnRow(level));
        return rows.Count > rowCount ? rows[..rowCount] : rows;
    }

    private LeaderboardItem CreateOwnRow(int level) =>
        new()
        {
            id = GetOwnRowId(),
            display_name = display_name,
            country_code = country_code,
            country = country,
            level = level,
        };
}
