namespace RibbonRoom;

/// <summary>
/// Base class of the popups at the end of a season. Each one opens the next: first the rewards, then the gems of the bonus bank, then the
/// last chance to buy a pass.
/// </summary>
public abstract class SeasonPassEndPopupBase : SeasonPassPopupBase
{
    protected override string PopupTitle => LocalizedTexts.Get("key_finished_lowcase");

    /// <summary>True if this popup already shows the gems of the bonus bank, so that no other popup must do so.</summary>
    protected virtual bool ShowsBonusBank => false;

    public override void OnContinueClicked()
    {
        // Both values must be read before the rewards are granted, which resets them.
        var hasLastChance = ShownSeason.CanBuyLastChanceOffer;
        var mustShowBonusBank = ShownSeason.UnclaimedBonusBankGems > 0 && !ShowsBonusBank;
        SeasonPassHandler.Current?.QueueRewardsForFlight(ShownSeason.GrantRemainingRewards());
        EventRaiser.RequestPlayerDataSave();
        if (mustShowBonusBank)
            CloseAndOpenNextPopup<SeasonPassBonusBankPopup>();
        else if (hasLastChance)
            CloseAndOpenNextPopup<SeasonPassLastChancePopup>();
        else
            Close();
    }

    private void CloseAndOpenNextPopup<T>()
        where T : SeasonPassEndPopupBase
    {
        Close();
        PopupManager.Open<T>(popup => popup.Initialize(ShownSeason));
    }
}

public sealed class SeasonPassFinishPopup : SeasonPassEndPopupBase
{
    public Picture SeasonEndImage = null!;
    public Label SeasonEndText = null!;

    protected override string PopupKindForAnalytics => "finish";

    protected override void ShowContent()
    {
        SeasonEndImage.Sprite = ShownSeasonTheme.EndImage;
        SeasonEndText.Text = ShownSeason.GetSeasonText("season_pass_season_finish");
    }
}

public sealed class SeasonPassRemainingRewardsPopup : SeasonPassEndPopupBase
{
    public Label InformationText = null!;
    public Node RewardsParent = null!;

    protected override string PopupKindForAnalytics => "claimrewards";

    protected override void ShowContent()
    {
        InformationText.Text = ShownSeason.GetSeasonText("season_pass_season_claim_rewards");
        ShowRewards(RewardsParent, ShownSeason.ClaimableRewards);
    }
}

public sealed class SeasonPassBonusBankPopup : SeasonPassEndPopupBase
{
    public Picture BonusBankIcon = null!;
    public Label BankGemsText = null!;

    protected override string PopupKindForAnalytics => "bonusbankfinish";

    protected override string PopupTitle => LocalizedTexts.Get("key_season_finished");

    protected override bool ShowsBonusBank => true;

    /// <summary>Shows the gems of the bonus bank, even if the previous popup has already granted them.</summary>
    protected override void ShowContent()
    {
        BonusBankIcon.Sprite = ShownSeasonTheme.BonusBankIcon;
        var unclaimedGems = ShownSeason.UnclaimedBonusBankGems;
        BankGemsText.Text = NumberFormatter.Format(unclaimedGems > 0 ? unclaimedGems : ShownSeason.SavedSeasonProgress.PaidBankGems);
    }
}

/// <summary>After the end of a season, offers its pass for the last time. A buyer still gets the season's paid rewards.</summary>
public sealed class SeasonPassLastChancePopup : SeasonPassEndPopupBase, IEventReceiver<ScreenEvents.SeasonPassBoughtAfterSeasonEnd>
{
    public Node RewardsParent = null!;
    public PurchaseButton PurchaseButton = null!;

    public override bool IsOfferLostWhenDeclined => true;

    protected override string PopupKindForAnalytics => "lastchance";

    protected override string PopupTitle => ShownSeason.GetSeasonText("season_pass_last_chance");

    public override void OnContinueClicked() =>
        DeclineOfferPopup.Open(
            $"season_pass_last_chance_{ShownSeason.SavedSeasonProgress.ID}",
            this,
            ShownSeason.GetSeasonTextKey("season_pass_last_chance_confirm"),
            ShownSeason.GetSeasonTextKey("season_pass_last_chance_confirm_desc")
        );

    /// <summary>Closes the season for good.</summary>
    public override void OnOfferDeclined()
    {
        ShownSeason.SavedSeasonProgress.Removed = true;
        EventRaiser.RequestPlayerDataSave();
        Close();
    }

    public void OnEvent(ScreenEvents.SeasonPassBoughtAfterSeasonEnd e) => base.OnContinueClicked();

    protected override void ShowContent()
    {
        var package = ShownSeason.GetPassPackage(SeasonPassType.LastChance)!;
        List<IReward> rewards =
        [
            RewardEntry.CreateForCurrency((int)CollectableType.Energy, package.Energy),
            .. ShownSeason.RewardsMissedWithoutPass,
        ];
        var bankGems = ShownSeason.TrackConfig.GetBonusBankGems(ShownSeason.SavedSeasonProgress.Point);
        if (bankGems > 0)
            rewards.Add(RewardEntry.CreateForCurrency((int)CollectableType.Gem, bankGems));
        ShowRewards(RewardsParent, rewards);
        PurchaseButton.SetPackage(_ => SeasonPassOfferPopup.BuyPass(package, PurchaseButton.Node), package);
    }
}
