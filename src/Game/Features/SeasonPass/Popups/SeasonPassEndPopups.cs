namespace RibbonRoom;

/// <summary>A step of a season's end: it pays, and leads to the next. First come the presents, then the bank, then the last chance.</summary>
public abstract class SeasonPassEndPopup : SeasonPassPopup
{
    protected override string Title => LocalizedTexts.Get("key_finished_lowcase");

    public override void ContinueClicked()
    {
        // Asked before the payment, which is what ends the chance.
        var (hasLastChance, gems) = (Season.HasLastChance, Season.BankGems);
        SeasonPassHandler.Current?.ShowLater(Season.PayOut());
        EventBusRaiser.SaveBoard();
        if (gems > 0 && this is not SeasonPassBankPopup)
            GoOn<SeasonPassBankPopup>();
        else if (hasLastChance)
            GoOn<SeasonPassLastChancePopup>();
        else
            Close();
    }

    private void GoOn<T>()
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

    protected override string Kind => "finish";

    protected override void Show() => (FinishImage.Sprite, FinishText.Text) = (Look.EndImage, Season.Text("season_pass_season_finish"));
}

/// <summary>Hands over what was left unclaimed.</summary>
public sealed class SeasonPassPresentsPopup : SeasonPassEndPopup
{
    public Label FinishText = null!;
    public Node RewardParent = null!;

    protected override string Kind => "claimrewards";

    protected override void Show()
    {
        FinishText.Text = Season.Text("season_pass_season_claim_rewards");
        Fill(RewardParent, Season.Presents);
    }
}

/// <summary>The gems that the bank has gathered.</summary>
public sealed class SeasonPassBankPopup : SeasonPassEndPopup
{
    public Picture BonusBankIcon = null!;
    public Label BonusBankAmount = null!;

    protected override string Kind => "bonusbankfinish";

    protected override string Title => LocalizedTexts.Get("key_season_finished");

    /// <summary>They may have been paid with the presents just before.</summary>
    protected override void Show()
    {
        BonusBankIcon.Sprite = Look.BonusBankIcon;
        BonusBankAmount.Text = $"{(Season.BankGems is > 0 and var due ? due : Season.Record.PaidBankGems)}";
    }
}

/// <summary>What a pass would have brought, once more for sale.</summary>
public sealed class SeasonPassLastChancePopup : SeasonPassEndPopup, IEventReceiver<CanvasEvent.LastChancePurchased>
{
    public Node RewardParent = null!;
    public PurchaseButton PurchaseButton = null!;

    public override bool IsLostByGivingUp => true;

    protected override string Kind => "lastchance";

    protected override string Title => Season.Text("season_pass_last_chance");

    public override void ContinueClicked() =>
        CommonLastChancePopup.Open(
            $"season_pass_last_chance_{Season.Record.ID}",
            this,
            Season.KeyOf("season_pass_last_chance_confirm"),
            Season.KeyOf("season_pass_last_chance_confirm_desc")
        );

    /// <summary>The player lets it pass.</summary>
    public override void GiveUp()
    {
        Season.Record.Removed = true;
        EventBusRaiser.SaveBoard();
        Close();
    }

    public void OnEvent(CanvasEvent.LastChancePurchased e) => base.ContinueClicked();

    protected override void Show()
    {
        var package = Season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.LastChance)!;
        List<IReward> rewards = [RewardEntry.Currency((int)CollectableType.Energy, package.Energy), .. Season.PassPresents];
        if (Season.Rules.FindBonusBankGemAmount(Season.Record.Point) is > 0 and var gems)
            rewards.Add(RewardEntry.Currency((int)CollectableType.Gem, gems));
        Fill(RewardParent, rewards);
        PurchaseButton.SetButtonAction(_ => SeasonPassOfferPopup.Buy(package, PurchaseButton.Node), package);
    }
}
