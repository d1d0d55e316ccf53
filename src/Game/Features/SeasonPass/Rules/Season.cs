using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>A season in force: its rules, its look and the player's record of it. How it stands follows from these, and is asked here.</summary>
public sealed partial class Season(SeasonPassConfigItem config, SeasonTheme theme, SeasonPassItemEntity saved)
{
    public SeasonPassConfigItem Config => config;

    public SeasonPassJsonData TrackConfig => config.JsonData;

    public SeasonTheme Theme => theme;

    public SeasonPassItemEntity SavedProgress => saved;

    /// <summary>Where nothing can be bought, the free track stands alone.</summary>
    public bool HasPaidRewards => IAPController.CanTakePayments || saved.IsPaid;

    /// <summary>It only speeds up what is still to be earned.</summary>
    public bool IsSuperPassForSale => IsSuperPassEnabled && !IsEverythingEarned;

    /// <summary>Whether there is still a pass, or a better one, to be had.</summary>
    public bool IsPassForSale => !IsOver && IAPController.CanTakePayments && !(IsSuperPassForSale ? saved.IsPaidSuper : saved.IsPaid);

    public bool IsOver => Math.Max(DateUtils.GetCurrentMilliseconds(), ServerTime) >= config.EndTime;

    /// <summary>In milliseconds.</summary>
    public long RemainingMs => Math.Max(0, config.EndTime - DateUtils.GetCurrentMilliseconds());

    internal static long ServerTime => SDKController.Instance?.GetLastServerTimeMs() ?? 0;

    private bool IsSuperPassEnabled => IAPController.CanTakePayments && TrackConfig.SuperPassActive;

    /// <summary>None once it is bought, or the season is over.</summary>
    public ShopSeasonPassPackage? GoldPassForSale =>
        !IsOver && IAPController.CanTakePayments && !saved.IsPaid ? GetPackage(PassType.GoldPass) : null;

    /// <summary>The season's points as they are shown to this player.</summary>
    public Sprite PointSprite => saved.IsPaidSuper ? theme.SeasonCoinSuper : theme.SeasonCoin;

    public Sprite IconSprite => saved.IsPaidSuper ? theme.ButtonIconSuper : theme.ButtonIcon;

    public ShopSeasonPassPackage? GetPackage(PassType type) =>
        IAPController.Instance?.IAPPackagesConfig.GetSeasonPassPackages().Find(package => package.Type == type);

    /// <summary>The season's own words where it has some, else those of all seasons. "[0]" becomes the season's title, or another one.</summary>
    public string GetText(string key, string title = "season_pass_season_title")
    {
        var text = GetUnformattedText(key);
        return text.Contains("[0]") ? text.Replace("[0]", GetUnformattedText(title)) : text;
    }

    /// <summary>Says in the season's own words what a view words for all seasons.</summary>
    public void ShowSeasonTexts(Node view)
    {
        foreach (var label in view.GetComponentsInChildren<Label>())
            if (label.Key?.StartsWith("season_pass_", StringComparison.Ordinal) == true)
                label.Text = GetText(label.Key);
    }

    /// <summary>Where that text stands.</summary>
    public string GetTextKey(string key)
    {
        var themeKey = $"{theme.LocalizationTableName}/{key}";
        if (LocalizedTexts.Find(themeKey) != null)
            return themeKey;
        var seasonKey = $"{Localizer.GetSeasonPassTable(config.ID)}/{key}";
        return LocalizedTexts.Find(seasonKey) != null ? seasonKey : key;
    }

    private string GetUnformattedText(string key) => LocalizedTexts.Get(GetTextKey(key));
}
