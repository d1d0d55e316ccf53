using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>The season in force, if there is one: its rules, its look and the player's record of it.</summary>
public class ActiveSeason
{
    /// <summary>What follows is set, and may be shown and played.</summary>
    public bool Available { get; private set; }

    public SeasonPassConfigItem? ActiveSeasonData { get; private set; }

    public SeasonPassJsonData? ActiveSeasonJsonData => ActiveSeasonData?.JsonData;

    public SeasonContent? ActiveSeasonContent { get; private set; }

    /// <summary>Stays when the season goes: purchases may still be reported.</summary>
    public SeasonPassItemEntity? SeasonPassItemEntity { get; private set; }

    /// <summary>Where nothing can be bought, the free track stands alone.</summary>
    public bool HasPassSide => IAPController.TakesPayments || SeasonPassItemEntity?.IsPaid == true;

    public bool OffersSuperPass => IAPController.TakesPayments && ActiveSeasonJsonData?.SuperPassActive == true;

    /// <summary>It only speeds up what is still to be earned.</summary>
    public bool SellsSuperPass => OffersSuperPass && SeasonPassItemEntity is { } record && !IsTrackFull(record.GetAllPoints());

    public bool IsOver => ActiveSeasonData is { } season && Math.Max(DateUtils.CurrentMillisecond(), RemoteTime) >= season.EndTime;

    /// <summary>In milliseconds.</summary>
    public long RemainingTime => Math.Max(0, (ActiveSeasonData?.EndTime ?? 0) - DateUtils.CurrentMillisecond());

    internal static long RemoteTime => SDKController.Instance?.GetLastServerTime() ?? 0;

    public void Set(SeasonPassConfigItem season, SeasonContent look, SeasonPassItemEntity record) =>
        (ActiveSeasonData, ActiveSeasonContent, SeasonPassItemEntity, Available) = (season, look, record, true);

    public void Reset() => (ActiveSeasonData, ActiveSeasonContent, Available) = (null, null, false);

    public float GetPointMultiplier() =>
        (ActiveSeasonJsonData, SeasonPassItemEntity) is ({ } rules, { } record)
            ? rules.DefaultPointMultiplier * (record.IsPaidSuper ? rules.SuperPointMultiplier : 1)
            : 1;

    /// <summary>None once it is bought, or the season is over.</summary>
    public ShopSeasonPassPackage? GoldPassOnOffer =>
        Available && !IsOver && IAPController.TakesPayments && SeasonPassItemEntity is { IsPaid: false }
            ? GetPackage(PassType.GoldPass)
            : null;

    /// <summary>Whether there is nothing left to earn.</summary>
    public bool IsTrackFull(int points) =>
        ActiveSeasonJsonData is { } rules && (HasPassSide ? rules.IsBankFull(points) : rules.IsAllPhasesCompleted(points));

    /// <summary>The gems that the player would take home now.</summary>
    public int GetBankGems() =>
        (ActiveSeasonJsonData, SeasonPassItemEntity) is ({ } rules, { IsPaid: true } record)
            ? Math.Max(0, rules.FindBonusBankGemAmount(record.GetAllPoints()) - record.PaidBankGems)
            : 0;

    /// <summary>The season's points as they are shown to this player.</summary>
    public Sprite? GetCoin() => ActiveSeasonContent?.GetCoin(SeasonPassItemEntity);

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
        $"{ActiveSeasonContent?.LocalizationTableName}/{key}" is var own && Texts.Find(own) != null ? own
        : $"{Localizer.GetSeasonPassTable(ActiveSeasonData?.ID ?? 0)}/{key}" is var numbered && Texts.Find(numbered) != null ? numbered
        : key;

    public void FinishSeason() => SeasonPassItemEntity?.SetFinished(TutorialController.Instance.ActiveTutorial);

    private string Find(string key) => Texts.Get(KeyOf(key));
}
