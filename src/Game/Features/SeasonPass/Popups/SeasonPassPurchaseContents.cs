/*
 * Fills the pass offers shown within a popup and closes that popup when the season is over. Each
 * Show method sets the texts and pictures and connects its buttons through Offer. A tap only hands
 * the pass type and the button to the popup, which processes the purchase. The countdown and the
 * check for the season's end run on each tick in the shared base class.
 */
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>An offer of passes, for as long as the season runs.</summary>
public abstract class SeasonPassPurchaseContent : SeasonPassContent
{
    public CountdownBackgroundController Countdown = null!;

    protected override void UpdateTick()
    {
        // Ticks without a popup are skipped, since closing at the season's end needs one.
        if (Popup == null)
            return;
        Countdown.SetCountdown(Season.RemainingTime);
        if (Season.IsOver)
            Popup.CloseClicked();
    }

    protected void Offer(PurchaseButton button, PassType type)
    {
        // Without a package of this type, the button gets no action and keeps its current look.
        if (Season.GetPackage(type) is { } package)
            button.SetButtonAction(_ => Popup.ProcessGoldPassPurchase(type, button.Node), package, specialCheck: true);
    }
}

/// <summary>The gold pass, in a season that has no other.</summary>
public sealed class SeasonPassGoldPassPurchaseContent : SeasonPassPurchaseContent
{
    public Picture MainImage = null!;
    public Label RewardText1 = null!;
    public PurchaseButton PurchaseButton = null!;

    protected override void Show()
    {
        MainImage.Sprite = Look.InfoRewardSprite;
        // A missing package gives null here, which interpolation turns into an empty text instead
        // of an error.
        RewardText1.Text = $"{Season.GetPackage(PassType.GoldPass)?.Energy}";
        Offer(PurchaseButton, PassType.GoldPass);
    }
}

/// <summary>Both passes side by side. For who holds the gold pass, the super pass is an upgrade.</summary>
public sealed class SeasonPassSuperPassPurchaseContent : SeasonPassPurchaseContent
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

    protected override void Show()
    {
        // Decides the whole layout: a pass holder sees the gold pass as claimed, without its
        // button, and no rewards that the gold pass already includes.
        bool isPaid = Popup.Record.IsPaid;
        var rules = Season.Rules;
        ClaimedBackgroundAlpha.SetActive(isPaid);
        GoldPassPurchaseButton.Node.SetActive(!isPaid);
        GoldPassRewardText1.Text = $"{Season.GetPackage(PassType.GoldPass)?.Energy}";
        SuperPassRewardText1.Text = $"{Season.GetPackage(PassType.SuperPass)?.Energy}";
        SuperPassRewardText3.Text = $"+{rules.SuperPointInitialReward}";
        // The text states the extra points in percent, not the multiplier itself: 1.25 becomes
        // (1.25 - 1) * 100 = 25, and 2 becomes 100.
        SuperPassRewardText4.Text = string.Format(
            Season.Text("season_pass_super_pass_more_points"),
            MathF.Round((rules.SuperPointMultiplier - 1) * 100)
        );
        SuperPassDescription.Text = Season.Text(isPaid ? "season_pass_upgrade_desc" : "season_pass_super_pass_desc");
        PointImages.ForEach(picture => picture.Sprite = Look.SeasonCoinSuper);
        SuperPassCommonRewards.ForEach(reward => reward.SetActive(!isPaid));
        Offer(GoldPassPurchaseButton, PassType.GoldPass);
        // Holders pay for the upgrade package, so the type passed on has to match what the button
        // offers.
        Offer(SuperPassPurchaseButton, isPaid ? PassType.Upgrade : PassType.SuperPass);
    }
}
