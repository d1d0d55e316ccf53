/*
 * Fills the offer popup from the event's configuration and the player's purchases. Initialize must
 * run first, because the overridden properties and the popup's name read the fields it sets.
 */
namespace VevazAzovaz.BoardEvents;

/// <summary>The package that a board event sells a few times.</summary>
public sealed class BoardEventOfferPopup : OfferPopup
{
    private const int MostPacksCounted = 4;

    public Node PacksRemainBackground = null!;
    public Label PacksLeftText = null!;

    private long _eventEndUnix;
    private int _packsLeft;
    private string _trigger = "";

    protected override long? RemainingTime => _eventEndUnix - DateUtils.CurrentMillisecond();

    protected override string PurchaseTrigger => _trigger;

    public override string GetName() => $"board_event_offer_popup_packsleft_{_packsLeft}";

    public void Initialize(ShopTieredPackage package, EventBoardConfigItem configItem, EventEntity eventEntity, string trigger)
    {
        _trigger = trigger;
        _eventEndUnix = configItem.EventFinishUnix();
        // With a maximum of 3 and one pack bought, 2 are left. With a maximum above 4, the field
        // keeps its initial 0 and the counter is hidden.
        if (configItem.OfferMaxPurchase <= MostPacksCounted)
            _packsLeft = configItem.OfferMaxPurchase - eventEntity.GetPurchasedPackageCount();
        PacksRemainBackground.SetActive(_packsLeft > 0);
        PacksLeftText.Text = Localizer.Instance.GetLocalizedStringFromTable(
            Localizer.GetFeatureTable(configItem.Index),
            "key_packs_left_smart",
            _packsLeft
        );
        BundleView.Board = Live.ShownBoardData;
        Show(package);
        // The shown board needs its EventData here, which supplies the title from the event's own
        // texts.
        TitleText!.Text = BundleView.Board.EventData!.Text("key_board_event_offer_popup");
        if (BundleView.Board.BoardConfigurableUIData?.OfferPopupMainImage is { } picture)
            BundleView.Image?.Sprite = picture;
    }
}
