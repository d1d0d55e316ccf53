namespace RibbonRoom;

/// <summary>The look of a board's cells.</summary>
public class BoardCellData
{
    public Sprite? BackgroundDark,
        BackgroundWarm;

    /// <summary>For the first lessons, in which the tiles close up.</summary>
    public Sprite? BackgroundDarkSquare,
        BackgroundWarmSquare;
    public Sprite? SelectedImage;

    /// <summary>Tints the light under an item that a task wants.</summary>
    public Color DoneableColor = Color.White;
}

/// <summary>
/// The pictures with which an event's board replaces those of the views, which name them in <see cref="BoardWeeks.Dressed"/>.
/// What is left out keeps its usual picture; one drawing can serve several members.
/// </summary>
public class BoardConfigurableUIData
{
    // The screen and its top bar.
    public Sprite? SceneBackground,
        TopUIBackground,
        LongBarImage,
        LongBarTexture,
        CurrencyBackground,
        ShopButton;

    // The board.
    public Sprite? AllBackgroundBoard,
        BoardInsideBackground,
        BoardInsideShadowTop;
    public BoardCellData? BoardCellData;

    // The strip of tasks above it.
    public Sprite? TaskAreaStand,
        TaskAreaMultipleBackground,
        TaskAreaSingleBackground,
        ProgressIconMain,
        ProgressIconStar,
        ProgressIconFill,
        ProgressIconFillMask;

    // Below it: what is told of an item, and the bag.
    public Sprite? ItemInfoParent,
        SkipArea,
        Seperator,
        Inventory,
        InventoryOpened,
        InventoryMainUI,
        InventoryMainSpriteInternal,
        InventoryShelf,
        InventorySlot;

    // Popups.
    public Sprite? PopupBackgroundSprite,
        EnergyPopupTitleSprite,
        CloseSprite,
        ItemTreePopupHeader,
        ItemTreePopupBorder;

    // The event's offer, with its button. Either may wear a badge, which an offer without a discount leaves out.
    public Sprite? OfferBackground,
        OfferGemImage,
        OfferSaleBackground,
        OfferDiscountBackground,
        OfferPopupMainImage,
        OfferPopupEnergyImage,
        DiscountBackground,
        PacksRemainBackground;

    // The ladder of its levels.
    public Sprite? ProgressBackground,
        ProgressBackgroundTile,
        ProgressGrandPrizeBackground,
        ProgressGrandPrizeStar,
        ProgressInactiveStar,
        ProgressActiveStar,
        ProgressInactiveContainer,
        ProgressActiveContainer,
        ProgressProgressBarBorder,
        ProgressProgressBarGreen,
        TickImage;

    /// <summary>The tune of the board, a recipe in the event's own folder.</summary>
    public SFXItem? GameplaySound;
}
