using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// The two icons, what a tap on the one at home opens, and what the season has to say by itself: its lesson or its welcome.
public sealed partial class SeasonPassHandler : IFeatureIconHandler, IPopupHandler
{
    public string? GetIconView(FeatureIconPosition place) =>
        place switch
        {
            _ when CurrentGame.Season is not { Record.Removed: false } => null,
            FeatureIconPosition.HomeRight => "SeasonPassIcon",
            FeatureIconPosition.TaskStrip when IsOnStrip() => "SeasonPassStripIcon",
            _ => null,
        };

    public PopupRequest? GetPopup()
    {
        if (CurrentGame.Season is not { IsOver: false, Record: { Removed: false } record } season)
            return null;
        if (Lessons.IsPending(TutorialIndex.SeasonIcon))
            return new(PopupPriority.Lesson, () => Lessons.Start(TutorialIndex.SeasonIcon, season)) { Lesson = TutorialIndex.SeasonIcon };
        if (record.IsOpenedBefore)
            return null;
        // It had waited for this season, whose welcome is the thanks.
        return record.IsPaid
            ? PopupRequest.For<SeasonPassPurchaseSuccessPopup>(PopupPriority.Hers, popup =>
                popup.Initialize(season, record.IsPaidSuper ? PassType.SuperPass : PassType.GoldPass)
            )
            : new(PopupPriority.News, () => PopupManager.Open<SeasonPassStartPopup>(popup => popup.Initialize(season), byItself: true))
            {
                Key = record.ID,
            };
    }

    /// <summary>Where a season that is over leads depends on what it still owes.</summary>
    public void SeasonPassClicked()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SoundRaiser.RaiseButtonPress();
        if (!season.IsOver)
        {
            Lessons.Finish(TutorialIndex.SeasonIcon);
            SeasonPassUIController.Open(season);
            return;
        }

        bool hasPresents = season.PresentCount > 0;
        if (season.Record.AllRewardsClaimed || (!hasPresents && season.BankGems == 0))
            PopupManager.Open<SeasonPassFinishPopup>(popup => popup.Initialize(season));
        else if (hasPresents)
            PopupManager.Open<SeasonPassPresentsPopup>(popup => popup.Initialize(season));
        else
            PopupManager.Open<SeasonPassBankPopup>(popup => popup.Initialize(season));
    }

    /// <summary>It stands there for as long as there is something to collect or to fetch.</summary>
    private bool IsOnStrip() =>
        CurrentGame.Season is { Record.IsOpenedBefore: true } season && (CollectsPoints || season.IsOver || season.PresentCount > 0);
}
