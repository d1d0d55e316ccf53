/*
 * Offers the passes of a running season and starts their purchase. OpenOffer picks the popup with
 * both passes if a super pass is for sale, and the one with only the gold pass otherwise. The
 * ShowContent methods fill the chosen popup and connect its buttons to packages through
 * SetUpPurchaseButton, and a tap then leads to BuyPass. Leaving the offer and the end of the
 * season both go through OnContinueClicked, which can bring back the previous popup.
 */
namespace RibbonRoom;

/// <summary>
/// Sells a pass while the season is active. After a purchase, <see cref="SeasonPassPurchaseSuccessPopup"/> replaces this popup.
/// </summary>
public abstract class SeasonPassOfferPopup : SeasonPassPopupBase
{
    public FeatureCountdownView Countdown = null!;

    private string _openReason = "";
    /// <summary>
    /// Null if there is no popup to return to.
    /// </summary>
    private Action? _reopenPreviousPopup;

    protected override string PopupKindForAnalytics => "goldpass";

    protected override string PopupTitle => Localizer.GetText("key_exclaimed", ShownSeason.GetSeasonText("season_pass_goldpass_title"));

    /// <param name="openReason">The reported reason why the popup was opened.</param>
    /// <param name="reopenPreviousPopup">Opens the previous popup again if the player doesn't buy.</param>
    public static void OpenOffer(Season season, string openReason, Action? reopenPreviousPopup = null)
    {
        if (season.IsSuperPassForSale)
            PopupManager.Open<SeasonSuperPassOfferPopup>(Initialize);
        else
            PopupManager.Open<SeasonGoldPassOfferPopup>(Initialize);

        // Serves both popup types because it takes their base class. The two fields are set before
        // the season, so they are already in place for whatever Initialize runs.
        void Initialize(SeasonPassOfferPopup popup)
        {
            popup._openReason = openReason;
            popup._reopenPreviousPopup = reopenPreviousPopup;
            popup.Initialize(season);
        }
    }

    /// <summary>
    /// Static, so a pass can also be bought without an open offer popup. The purchase starts only
    /// if the check of the product succeeds; the check itself shows the warning otherwise.
    /// </summary>
    public static void BuyPass(ShopSeasonPassPackage package, Node button, string purchaseReason = "")
    {
        var productId = package.GetProductId();
        SoundEffects.PlaySoundOfButtonPress();
        var isPurchasable = IAPController.Instance!.CanPurchaseOrShowWarning(productId, button);
        if (isPurchasable)
            IAPController.Instance?.PurchaseProcess.StartPurchase(
                new(productId, IsOnHomeScreen: CurrentGame.IsHomeScreenSelected, PurchaseReasonForAnalytics: purchaseReason)
            );
    }

    public override void OnContinueClicked()
    {
        Close();
        // Asks whether any pass is held, not whether one was bought just now. A gold pass holder
        // who declines the upgrade therefore doesn't return to the previous popup.
        if (!ShownSeason.SavedSeasonProgress.IsPaid)
            _reopenPreviousPopup?.Invoke();
    }

    protected override void ShowContent()
    {
        Node.AddComponent<BubbleCountdownPause>();
        var goldPass = ShownSeason.GetPassPackage(SeasonPassType.GoldPass);
        var superPass = ShownSeason.IsSuperPassForSale ? ShownSeason.GetPassPackage(SeasonPassType.SuperPass) : null;
        // OfType drops a missing package, so the result is "gold_super" for two products with the
        // ids "gold" and "super", just "gold" for one, and an empty text for none.
        PopupDetailForAnalytics = string.Join(
            '_',
            new[] { goldPass, superPass }.OfType<ShopSeasonPassPackage>().Select(package => package.GetProductId())
        );
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (ShownSeason == null)
            return;
        Countdown.UpdateCountdownText(ShownSeason.RemainingMs);
        // Takes the same way out as the continue button, so a player without a pass gets the
        // previous popup back when time runs out.
        if (ShownSeason.HasSeasonEnded)
            OnContinueClicked();
    }

    /// <summary>
    /// If the season has no package of this type, the button is left as it is and gets no action.
    /// The open reason is read at the time of the tap, not when the button is set up.
    /// </summary>
    protected void SetUpPurchaseButton(PurchaseButton button, SeasonPassType type)
    {
        if (ShownSeason.GetPassPackage(type) is { } package)
            button.SetPackage(_ => BuyPass(package, button.Node, _openReason), package, skipAvailabilityCheck: true);
    }
}

/// <summary>Sells the gold pass in a season without a super pass.</summary>
public sealed class SeasonGoldPassOfferPopup : SeasonPassOfferPopup
{
    public Picture PassImage = null!;
    public Label EnergyText = null!;
    public PurchaseButton PurchaseButton = null!;

    protected override void ShowContent()
    {
        base.ShowContent();
        PassImage.Sprite = ShownSeasonTheme.InfoRewardSprite;
        EnergyText.Text = NumberFormatter.Format(ShownSeason.GetPassPackage(SeasonPassType.GoldPass)?.Energy);
        SetUpPurchaseButton(PurchaseButton, SeasonPassType.GoldPass);
    }
}

/// <summary>Sells the gold pass, the super pass, and the upgrade from gold to super.</summary>
public sealed class SeasonSuperPassOfferPopup : SeasonPassOfferPopup
{
    public Label GoldPassEnergyText = null!;
    public PurchaseButton GoldPassPurchaseButton = null!;
    public Node GoldPassOwnedOverlay = null!;
    public Label SuperPassDescriptionText = null!;
    public Label SuperPassEnergyText = null!;
    public Label SuperPassPointsText = null!;
    public Label SuperPassPointMultiplierText = null!;
    public PurchaseButton SuperPassPurchaseButton = null!;

    public List<Picture> PointImages = [];

    /// <summary>The views of rewards that already came with the gold pass.</summary>
    public List<Node> GoldPassRewardNodes = [];

    /// <summary>
    /// With a pass already held, the gold pass button is hidden and only the upgrade remains, so
    /// the popup is reported as an offer of the super pass.
    /// </summary>
    protected override string PopupKindForAnalytics => ShownSeason.SavedSeasonProgress.IsPaid ? "superpass" : base.PopupKindForAnalytics;

    protected override void ShowContent()
    {
        base.ShowContent();
        bool isPaid = ShownSeason.SavedSeasonProgress.IsPaid;
        GoldPassOwnedOverlay.SetActive(isPaid);
        GoldPassPurchaseButton.Node.SetActive(!isPaid);
        GoldPassEnergyText.Text = NumberFormatter.Format(ShownSeason.GetPassPackage(SeasonPassType.GoldPass)?.Energy);
        SuperPassEnergyText.Text = NumberFormatter.Format(ShownSeason.GetPassPackage(SeasonPassType.SuperPass)?.Energy);
        SuperPassPointsText.Text = $"+{NumberFormatter.Format(ShownSeason.TrackConfig.SuperPointInitialReward)}";
        // Converts the multiplier to the percentage of extra points: 1.2 gives (1.2 - 1) * 100 =
        // 20. The rounding removes float noise such as 20.000005.
        SuperPassPointMultiplierText.Text = string.Format(
            ShownSeason.GetSeasonText("season_pass_super_pass_more_points"),
            MathF.Round((ShownSeason.TrackConfig.SuperPointMultiplier - 1) * 100)
        );
        SuperPassDescriptionText.Text = ShownSeason.GetSeasonText(isPaid ? "season_pass_upgrade_desc" : "season_pass_super_pass_desc");
        PointImages.ForEach(picture => picture.Sprite = ShownSeasonTheme.SeasonCoinSuper);
        GoldPassRewardNodes.ForEach(reward => reward.SetActive(!isPaid));
        SetUpPurchaseButton(GoldPassPurchaseButton, SeasonPassType.GoldPass);
        // One button sells two different packages: the full super pass to players without a pass,
        // and the upgrade to those who already paid.
        SetUpPurchaseButton(SuperPassPurchaseButton, isPaid ? SeasonPassType.Upgrade : SeasonPassType.SuperPass);
    }
}
