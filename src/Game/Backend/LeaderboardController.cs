namespace VevazAzovaz.Backend;

/// <summary>The saved name of the player.</summary>
public sealed partial class LeaderboardEntity
{
    public string display_name = "";
    public string old_display_name = "";
    public bool is_display_name_changed;
    public bool is_temp_name_setted;
}

/// <summary>Keeps the player's name. There is no online list of players, so it stays on this device and is never refused.</summary>
public sealed partial class LeaderboardController
{
    private const string StoreKey = "LeaderboardController";

    public record struct Result(bool IsSuccess, int ErrorCode);

    public LeaderboardEntity LeaderboardEntity => field ??= JsonUtils.Load<LeaderboardEntity>(StoreKey) ?? new();

    public bool HasTemporaryName => !LeaderboardEntity.is_temp_name_setted || LeaderboardEntity.display_name == "";

    public void UpdateUserName(string userName, Action<Result>? callback)
    {
        var record = LeaderboardEntity;
        (record.old_display_name, record.display_name, record.is_display_name_changed) = (record.display_name, userName, true);
        KeepName();
        callback?.Invoke(new(true, 0));
    }

    /// <summary>The player is not asked for a name again.</summary>
    public void KeepName()
    {
        LeaderboardEntity.is_temp_name_setted = true;
        JsonUtils.SaveString(StoreKey, JsonUtils.ForceSerializeToJson(LeaderboardEntity), true);
    }
}
