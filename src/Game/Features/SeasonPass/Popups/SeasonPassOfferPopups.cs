using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>Sells a pass for as long as the season runs. Where a purchase ends well, the thank-you popup takes its place.</summary>
public abstract class SeasonPassOfferPopup : SeasonPassPopup
{
    public CountdownBackgroundController Countdown = null!;

    private string _trigger = "";
    private Action? _leadBack;

    protected override string Kind => "goldpass";

    protected override string Title => Localizer.Text("key_exclaimed", Season.Text("season_pass_goldpass_title"));

    /// <param name="trigger">Where the player came from, as reports name it.</param>
    /// <param name="leadBack">A player who does not buy finds herself there again.</param>
    public static void Open(Season season, string trigger, Action? leadBack = null)
    {
        if (season.SellsSuperPass)
            PopupManager.Open<SeasonPassSuperOfferPopup>(Initialize);
        else
            PopupManager.Open<SeasonPassGoldOfferPopup>(Initialize);

        void Initialize(SeasonPassOfferPopup popup)
        {
            (popup._trigger, popup._leadBack) = (trigger, leadBack);
            popup.Initialize(season);
        }
    }

    public static void Buy(ShopSeasonPassPackage package, Node button, string trigger = "")
    {
        var id = package.GetPlatformBasedPackageID();
        SoundRaiser.RaiseButtonPress();
        if (IAPController.Instance!.IsPurchasableThrowWarning(id, button))
            IAPController.Instance?.Buy(new(id, IsMeta: CurrentGame.IsHomeChosen, Trigger: trigger));
    }

    public override void ContinueClicked()
    {
        Close();
        if (!Season.Record.IsPaid)
            _leadBack?.Invoke();
    }

    protected override void Show()
    {
        Node.Add<BubblePause>();
        Detail = string.Join(
            '_',
            new[] { Season.GetPackage(PassType.GoldPass), Season.SellsSuperPass ? Season.GetPackage(PassType.SuperPass) : null }
                .OfType<ShopSeasonPassPackage>()
                .Select(package => package.GetPlatformBasedPackageID())
        );
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Season == null)
            return;
        Countdown.SetCountdown(Season.RemainingTime);
        if (Season.IsOver)
            ContinueClicked();
    }

    protected void Offer(PurchaseButton button, PassType type)
    {
        if (Season.GetPackage(type) is { } package)
            button.SetButtonAction(_ => Buy(package, button.Node, _trigger), package, specialCheck: true);
    }
}

/// <summary>The gold pass, in a season that has no other.</summary>
public sealed class SeasonPassGoldOfferPopup : SeasonPassOfferPopup
{
    public Picture MainImage = null!;
    public Label RewardText1 = null!;
    public PurchaseButton PurchaseButton = null!;

    protected override void Show()
    {
        base.Show();
        MainImage.Sprite = Look.InfoRewardSprite;
        RewardText1.Text = $"{Season.GetPackage(PassType.GoldPass)?.Energy}";
        Offer(PurchaseButton, PassType.GoldPass);
    }
}

/// <summary>Both passes side by side. For who holds the gold pass, the super pass is an upgrade.</summary>
public sealed class SeasonPassSuperOfferPopup : SeasonPassOfferPopup
{
    public Label GoldPassRewardText1 = null!;
    public PurchaseButton GoldPassPurchaseButton = null!;
    public Node ClaimedBackgroundAlpha = null!;
    public Label SuperPassDescription = null!;
    public Label SuperPassRewardText1 = null!;
    public Label SuperPassRewardText3 = null!;
    public Label SuperPassRewardText4 = null!;
    public PurchaseButton SuperPassPurchaseButton = null!;

    public List<Picture> PointImages = [];

    /// <summary>Come with the gold pass already.</summary>
    public List<Node> SuperPassCommonRewards = [];

    protected override string Kind => Season.Record.IsPaid ? "superpass" : base.Kind;

    protected override void Show()
    {
        base.Show();
        bool isPaid = Season.Record.IsPaid;
        ClaimedBackgroundAlpha.SetActive(isPaid);
        GoldPassPurchaseButton.Node.SetActive(!isPaid);
        GoldPassRewardText1.Text = $"{Season.GetPackage(PassType.GoldPass)?.Energy}";
        SuperPassRewardText1.Text = $"{Season.GetPackage(PassType.SuperPass)?.Energy}";
        SuperPassRewardText3.Text = $"+{Season.Rules.SuperPointInitialReward}";
        SuperPassRewardText4.Text = string.Format(
            Season.Text("season_pass_super_pass_more_points"),
            MathF.Round((Season.Rules.SuperPointMultiplier - 1) * 100)
        );
        SuperPassDescription.Text = Season.Text(isPaid ? "season_pass_upgrade_desc" : "season_pass_super_pass_desc");
        PointImages.ForEach(picture => picture.Sprite = Look.SeasonCoinSuper);
        SuperPassCommonRewards.ForEach(reward => reward.SetActive(!isPaid));
        Offer(GoldPassPurchaseButton, PassType.GoldPass);
        Offer(SuperPassPurchaseButton, isPaid ? PassType.Upgrade : PassType.SuperPass);
    }
}
