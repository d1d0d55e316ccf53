namespace RibbonRoom;

/// <summary>The package that a board week sells a few times.</summary>
public sealed class BoardWeekOfferPopup : OfferPopup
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

    /// <summary>Opens only on the event's own board, and only while it has something to sell.</summary>
    /// <param name="isUserClick">The player asked for it.</param>
    /// <param name="trigger">What led to it, for the report of a purchase; none for its own button.</param>
    public static bool TryOpen(bool isUserClick, string trigger = "")
    {
        var events = CurrentGame.Features!.BoardWeekHandler;
        if (CurrentGame.ShownBoard?.EventEntity is not { } record || events.GetOpenOffer() is not { } package)
            return false;
        PopupManager.Open<BoardWeekOfferPopup>(
            popup => popup.Initialize(package, events.Current!, record, trigger),
            byItself: !isUserClick
        );
        return true;
    }

    public void Initialize(ShopTieredPackage package, EventBoardConfigItem configItem, EventEntity eventEntity, string trigger)
    {
        LogManager.Log("BoardEventOfferPopup initialized");
        _trigger = trigger;
        _eventEndUnix = configItem.EventFinishUnix();
        if (configItem.OfferMaxPurchase <= MostPacksCounted)
            _packsLeft = configItem.OfferMaxPurchase - eventEntity.GetPurchasedPackageCount();
        PacksRemainBackground.SetActive(_packsLeft > 0);
        PacksLeftText.Text = Localizer.Instance.GetLocalizedStringFromTable(
            Localizer.GetFeatureTable(configItem.Index),
            "key_packs_left_smart",
            _packsLeft
        );
        BundleView.Board = CurrentGame.ShownBoardData;
        Show(package);
        TitleText!.Text = BundleView.Board.EventData!.Text("key_board_event_offer_popup");
        if (BundleView.Board.BoardConfigurableUIData?.OfferPopupMainImage is { } picture)
            BundleView.Image?.Sprite = picture;
    }
}
