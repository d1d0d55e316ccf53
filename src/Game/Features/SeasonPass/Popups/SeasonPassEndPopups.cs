namespace RibbonRoom;

/// <summary>A step of a season's end: it pays, and leads to the next. First come the presents, then the bank, then the last chance.</summary>
public abstract class SeasonPassEndPopup : SeasonPassPopup
{
    protected override string Title => LocalizedTexts.Get("key_finished_lowcase");

    public override void OnContinueClicked()
    {
        // Asked before the payment, which is what ends the chance.
        var hasLastChance = Season.CanBuyLastChanceOffer;
        var unclaimedBankGems = Season.UnclaimedBankGems;
        SeasonPassHandler.Current?.QueueRewards(Season.GrantRemainingRewards());
        EventBusRaiser.SaveBoard();
        if (unclaimedBankGems > 0 && this is not SeasonPassBankPopup)
            CloseAndOpen<SeasonPassBankPopup>();
        else if (hasLastChance)
            CloseAndOpen<SeasonPassLastChancePopup>();
        else
            Close();
    }

    private void CloseAndOpen<T>()
        where T : SeasonPassEndPopup
    {
        Close();
        PopupManager.Open<T>(popup => popup.Initialize(Season));
    }
}

/// <summary>Bids a season farewell.</summary>
public sealed class SeasonPassFinishPopup : SeasonPassEndPopup
{
    public Picture FinishImage = null!;
    public Label FinishText = null!;

    protected override string ReportKind => "finish";

    protected override void ShowContent()
    {
        FinishImage.Sprite = Theme.EndImage;
        FinishText.Text = Season.GetText("season_pass_season_finish");
    }
}

/// <summary>Hands over what was left unclaimed.</summary>
public sealed class SeasonPassRemainingRewardsPopup : SeasonPassEndPopup
{
    public Label InformationText = null!;
    public Node RewardsParent = null!;

    protected override string ReportKind => "claimrewards";

    protected override void ShowContent()
    {
        InformationText.Text = Season.GetText("season_pass_season_claim_rewards");
        ShowRewards(RewardsParent, Season.ClaimableRewards);
    }
}

/// <summary>The gems that the bank has gathered.</summary>
public sealed class SeasonPassBankPopup : SeasonPassEndPopup
{
    public Picture BonusBankIcon = null!;
    public Label BankGemsText = null!;

    protected override string ReportKind => "bonusbankfinish";

    protected override string Title => LocalizedTexts.Get("key_season_finished");

    /// <summary>They may have been paid with the presents just before.</summary>
    protected override void ShowContent()
    {
        BonusBankIcon.Sprite = Theme.BonusBankIcon;
        var unclaimedGems = Season.UnclaimedBankGems;
        BankGemsText.Text = $"{(unclaimedGems > 0 ? unclaimedGems : Season.SavedProgress.PaidBankGems)}";
    }
}

/// <summary>What a pass would have brought, once more for sale.</summary>
public sealed class SeasonPassLastChancePopup : SeasonPassEndPopup, IEventReceiver<CanvasEvents.SeasonPassLastChancePurchased>
{
    public Node RewardsParent = null!;
    public PurchaseButton PurchaseButton = null!;

    public override bool IsOfferLostWhenDeclined => true;

    protected override string ReportKind => "lastchance";

    protected override string Title => Season.GetText("season_pass_last_chance");

    public override void OnContinueClicked() =>
        LastChancePopup.Open(
            $"season_pass_last_chance_{Season.SavedProgress.ID}",
            this,
            Season.GetTextKey("season_pass_last_chance_confirm"),
            Season.GetTextKey("season_pass_last_chance_confirm_desc")
        );

    /// <summary>The player lets it pass.</summary>
    public override void OnOfferDeclined()
    {
        Season.SavedProgress.Removed = true;
        EventBusRaiser.SaveBoard();
        Close();
    }

    public void OnEvent(CanvasEvents.SeasonPassLastChancePurchased e) => base.OnContinueClicked();

    protected override void ShowContent()
    {
        var package = Season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.LastChance)!;
        List<IReward> rewards = [RewardEntry.CreateCurrency((int)CollectableType.Energy, package.Energy), .. Season.MissedPassRewards];
        var bankGems = Season.TrackConfig.GetBankGems(Season.SavedProgress.Point);
        if (bankGems > 0)
            rewards.Add(RewardEntry.CreateCurrency((int)CollectableType.Gem, bankGems));
        ShowRewards(RewardsParent, rewards);
        PurchaseButton.SetPackage(_ => SeasonPassOfferPopup.Buy(package, PurchaseButton.Node), package);
    }
}
