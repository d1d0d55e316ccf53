using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>A season in force: its rules, its look and the player's record of it. How it stands follows from these, and is asked here.</summary>
public sealed partial class Season(SeasonPassConfigItem config, SeasonContent look, SeasonPassItemEntity record)
{
    public SeasonPassConfigItem Config => config;

    public SeasonPassJsonData Rules => config.JsonData;

    public SeasonContent Look => look;

    public SeasonPassItemEntity Record => record;

    /// <summary>Where nothing can be bought, the free track stands alone.</summary>
    public bool HasPassSide => IAPController.TakesPayments || record.IsPaid;

    /// <summary>It only speeds up what is still to be earned.</summary>
    public bool SellsSuperPass => OffersSuperPass && !IsFull;

    /// <summary>Whether there is still a pass, or a better one, to be had.</summary>
    public bool SellsPass => !IsOver && IAPController.TakesPayments && !(SellsSuperPass ? record.IsPaidSuper : record.IsPaid);

    public bool IsOver => Math.Max(DateUtils.CurrentMillisecond(), RemoteTime) >= config.EndTime;

    /// <summary>In milliseconds.</summary>
    public long RemainingTime => Math.Max(0, config.EndTime - DateUtils.CurrentMillisecond());

    internal static long RemoteTime => SDKController.Instance?.GetLastServerTime() ?? 0;

    private bool OffersSuperPass => IAPController.TakesPayments && Rules.SuperPassActive;

    /// <summary>None once it is bought, or the season is over.</summary>
    public ShopSeasonPassPackage? GoldPassOnOffer =>
        !IsOver && IAPController.TakesPayments && !record.IsPaid ? GetPackage(PassType.GoldPass) : null;

    /// <summary>The season's points as they are shown to this player.</summary>
    public Sprite Coin => record.IsPaidSuper ? look.SeasonCoinSuper : look.SeasonCoin;

    public Sprite Icon => record.IsPaidSuper ? look.ButtonIconSuper : look.ButtonIcon;

    public ShopSeasonPassPackage? GetPackage(PassType type) =>
        IAPController.Instance?.IAPPackagesConfig.GetSeasonPassPackages().Find(package => package.Type == type);

    /// <summary>The season's own words where it has some, else those of all seasons. "[0]" becomes the season's title, or another one.</summary>
    public string Text(string key, string title = "season_pass_season_title")
    {
        var text = Find(key);
        return text.Contains("[0]") ? text.Replace("[0]", Find(title)) : text;
    }

    /// <summary>Says in the season's own words what a view words for all seasons.</summary>
    public void Reword(Node view)
    {
        foreach (var label in view.GetAllInChildren<Label>())
            if (label.Key?.StartsWith("season_pass_", StringComparison.Ordinal) == true)
                label.Text = Text(label.Key);
    }

    /// <summary>Where that text stands.</summary>
    public string KeyOf(string key) =>
        $"{look.LocalizationTableName}/{key}" is var own && LocalizedTexts.Find(own) != null ? own
        : $"{Localizer.GetSeasonPassTable(config.ID)}/{key}" is var numbered && LocalizedTexts.Find(numbered) != null ? numbered
        : key;

    private string Find(string key) => LocalizedTexts.Get(KeyOf(key));
}
