using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// The two icons, what a tap on the one at home opens, and what the season has to say by itself: its lesson or its welcome.
public sealed partial class SeasonPassHandler : IFeatureIconHandler, IPopupHandler
{
    public string? GetIconView(IconPlace place) =>
        place switch
        {
            _ when !Season.Available || Season.SeasonPassItemEntity!.Removed => null,
            IconPlace.HomeRight => "SeasonPassIcon",
            IconPlace.TaskStrip when IsOnStrip() => "SeasonPassStripIcon",
            _ => null,
        };

    public PopupRequest? GetPopup()
    {
        if (Season is not { Available: true, SeasonPassItemEntity: { IsFinished: false, Removed: false } record })
            return null;
        if (Lessons.IsPending(TutorialIndex.SeasonIcon))
            return new(Rank.Lesson, () => Lessons.Start(TutorialIndex.SeasonIcon, [Season])) { Lesson = TutorialIndex.SeasonIcon };
        if (record.IsOpenedBefore)
            return null;
        // It had waited for this season, whose welcome is the thanks.
        return record.IsPaid
            ? PopupRequest.For<SeasonPassPurchaseSuccessPopup>(Rank.Hers, popup =>
                popup.Initialize(Season, record.IsPaidSuper ? PassType.SuperPass : PassType.GoldPass)
            )
            : new(Rank.News, () => SeasonPassGenericPopup.Open(Season, SeasonPassGenericContent.START, byItself: true)) { Key = record.ID };
    }

    /// <summary>Where a season that is over leads depends on what it still owes.</summary>
    public void SeasonPassClicked()
    {
        if (Season is not { Available: true, ActiveSeasonJsonData: { } rules, SeasonPassItemEntity: { } record })
            return;
        SoundRaiser.RaiseButtonPress();
        if (!record.IsFinished)
        {
            Lessons.Finish(TutorialIndex.SeasonIcon);
            SeasonPassUIController.Open(Season);
            return;
        }

        bool hasRewards = record.CountUnclaimedRewards(rules) > 0;
        if (record.AllRewardsClaimed || (!hasRewards && Season.GetBankGems() == 0))
            SeasonPassGenericPopup.Open(Season, SeasonPassGenericContent.FINISH);
        else if (hasRewards)
            SeasonPassGenericPopup.Open(Season, SeasonPassGenericContent.CLAIM_REWARDS);
        else
            SeasonPassGenericPopup.Open(Season, SeasonPassGenericContent.BONUS_BANK_FINISH);
    }

    /// <summary>It stands there for as long as there is something to collect or to fetch.</summary>
    private bool IsOnStrip() =>
        Season.SeasonPassItemEntity is { IsOpenedBefore: true } record
        && (CollectsPoints || record.IsFinished || record.CountOpenRewards(Season.ActiveSeasonJsonData!) > 0);
}
