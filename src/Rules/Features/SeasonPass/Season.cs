namespace RibbonRoom;

/// <summary>The current season, with its configuration, its theme and the player's progress.</summary>
public sealed partial class Season(SeasonConfig config, SeasonTheme theme, SavedSeasonEntity saved)
{
    public SeasonConfig Config => config;

    public SeasonTrackConfig TrackConfig => config.JsonData;

    public SeasonTheme Theme => theme;

    public SavedSeasonEntity SavedSeasonProgress => saved;

    /// <summary>True if the player has a pass or can buy one. Otherwise the track only has free rewards.</summary>
    public bool HasPaidRewards => CanTakePayments || saved.IsPaid;

    /// <summary>
    /// True if the player can buy the super pass. It only increases the points of future tasks, so it is not sold once all rewards are
    /// earned.
    /// </summary>
    public bool IsSuperPassForSale => IsSuperPassEnabled && !AreAllRewardsEarned;

    /// <summary>True if the player can buy a pass, or a better one.</summary>
    public bool IsPassForSale => !HasSeasonEnded && CanTakePayments && !(IsSuperPassForSale ? saved.IsPaidSuper : saved.IsPaid);

    public bool HasSeasonEnded => Math.Max(DateUtils.GetCurrentUnixMilliseconds(), ServerTimeMs) >= config.EndTime;

    public long RemainingMs => Math.Max(0, config.EndTime - DateUtils.GetCurrentUnixMilliseconds());

    internal static long ServerTimeMs => Installation.LastKnownServerTimeMs;

    /// <summary>
    /// The points and id of the season pass that the player joined last. A delayed report keeps the values from the time of the event.
    /// </summary>
    public static (int Points, int ID) LatestJoinedSeason
    {
        get
        {
            var season = CurrentGame.Player?.User.SeasonPassEntity?.GetLatestJoinedSeason();
            return season == null ? (0, 0) : (season.Point, season.ID);
        }
    }

    private static bool CanTakePayments => CurrentGame.View?.CanTakePayments == true;

    private bool IsSuperPassEnabled => CanTakePayments && TrackConfig.SuperPassActive;

    public Sprite PointSprite => saved.IsPaidSuper ? theme.SeasonCoinSuper : theme.SeasonCoin;

    public Sprite IconSprite => saved.IsPaidSuper ? theme.ButtonIconSuper : theme.ButtonIcon;

    /// <summary>
    /// Returns the season's own text for the key, or else the common text. "[0]" is replaced by the text with the key
    /// <paramref name="placeholderTextKey"/>.
    /// </summary>
    public string GetSeasonText(string key, string placeholderTextKey = "season_pass_season_title")
    {
        var text = GetSeasonTextWithPlaceholder(key);
        return text.Contains("[0]") ? text.Replace("[0]", GetSeasonTextWithPlaceholder(placeholderTextKey)) : text;
    }

    /// <summary>Returns the key of the season's own text, or else that of the common text.</summary>
    public string GetSeasonTextKey(string key)
    {
        var themeKey = $"{theme.LocalizationTableName}/{key}";
        if (LocalizedTexts.Find(themeKey) != null)
            return themeKey;
        var seasonKey = $"{Localizer.GetSeasonTextTableName(config.ID)}/{key}";
        return LocalizedTexts.Find(seasonKey) != null ? seasonKey : key;
    }

    private string GetSeasonTextWithPlaceholder(string key) => LocalizedTexts.Get(GetSeasonTextKey(key));
}
