using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>The player's account on the boards, and the boards as they were last fetched.</summary>
public sealed partial class LeaderboardEntity
{
    public string old_display_name = "";
    public bool is_display_name_changed;
    public bool is_temp_name_setted;
    public string corvane_id = "";
    public bool use_new_leaderboard;

    /// <summary>The backend that issued the token; it counts nowhere else.</summary>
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

    // These are kept apart from the record, where only the player's account can read them.
    [JsonIgnore]
    public string token = "";

    [JsonIgnore]
    public string password = "";

    /// <summary>Made by chance on this machine. With it the backend knows her again when she has no token.</summary>
    [JsonIgnore]
    public string key = "";

    // Records of before hold them in the clear.
    [JsonProperty("token")]
    private string OldToken
    {
        set => token = value ?? "";
    }

    [JsonProperty("password")]
    private string OldPassword
    {
        set => password = value ?? "";
    }

    public bool IsUserCreated() => token != "";

    [JsonIgnore]
    public bool HasBoards => leaderboard_items != null && country_leaderboard_items != null;

    /// <summary>The value of the "KDW" header.</summary>
    public string GetX() => PasswordOf(password);

    /// <summary>The id under which the own row is listed.</summary>
    public string GetSelfComparisonId() => use_new_leaderboard || !ApiConfig.HasServer ? PublicIdOf(corvane_id) : corvane_id;

    public bool IsMyRecord(string id) => id != "" && id == GetSelfComparisonId();

    public int GetCurrentTabRank(bool isCountry) => isCountry ? rank_country : rank;

    public void UpdateUser(LoginResponse answer, bool updateRank)
    {
        if (!string.IsNullOrEmpty(answer.token))
            token = answer.token;
        if (!string.IsNullOrEmpty(answer.country_code))
            (country, country_code) = (answer.country ?? "", answer.country_code);
        (is_blocked, is_tester) = (answer.is_blocked, answer.is_tester);
        if (!string.IsNullOrEmpty(answer.display_name))
            display_name = answer.display_name;
        if (updateRank)
            (rank, rank_country) = (answer.rank, answer.rank_country);
    }

    public void NameChanged(string name)
    {
        if (!is_display_name_changed)
            EventBus<ReportEvent.LeaderboardSignup>.Raise(new(name));
        (old_display_name, display_name) = (display_name, name);
        is_display_name_changed = is_temp_name_setted = true;
        foreach (var row in OwnRows())
            row.display_name = name;
    }

    public void SetLeaderboardProfile(ProfileResponse profile) => (rank, rank_country) = (profile.rank, profile.rank_country);

    public void SetLeaderboard(List<LeaderboardItem> rows, int level) => leaderboard_items = PlaceSelf(rows, rank, level);

    public void SetLeaderboardCountry(List<LeaderboardItem> rows, int level) =>
        country_leaderboard_items = PlaceSelf(rows, rank_country, level);

    private IEnumerable<LeaderboardItem> OwnRows() =>
        (leaderboard_items ?? []).Concat(country_leaderboard_items ?? []).Where(row => IsMyRecord(row.id));

    // The server's row may be older than what this machine knows.
    private List<LeaderboardItem> PlaceSelf(List<LeaderboardItem> rows, int place, int level)
    {
        var length = rows.Count;
        if (length == 0 || place <= 0)
            return rows;
        var removed = rows.RemoveAll(row => IsMyRecord(row.id));
        if (place > rows.Count + 1 || (place > length && removed == 0))
            return rows;
        rows.Insert(place - 1, Self(level));
        return rows.Count > length ? rows[..length] : rows;
    }

    private LeaderboardItem Self(int level) =>
        new()
        {
            id = GetSelfComparisonId(),
            display_name = display_name,
            country_code = country_code,
            country = country,
            level = level,
        };
}
