namespace RibbonRoom;

/// <summary>The sprites and colors of a board's cells.</summary>
public class BoardCellData
{
    public Sprite? BackgroundDark,
        BackgroundWarm;

    /// <summary>The square backgrounds of cells in the first tutorials, where the cells touch each other.</summary>
    public Sprite? BackgroundDarkSquare,
        BackgroundWarmSquare;
    public Sprite? SelectedImage;

    /// <summary>The color of the light under an item that a task requires.</summary>
    public Color DoneableColor = Color.White;
}

/// <summary>
/// The sprites with which an event's board replaces the usual ones. <c>EventThemeApplier</c> defines which picture uses which
/// member. Members without a value change nothing.
/// </summary>
public class BoardConfigurableUIData
{
    // The sprites of the screen and its top bar.
    public Sprite? SceneBackground,
        TopUIBackground,
        LongBarImage,
        LongBarTexture,
        CurrencyBackground,
        ShopButton;

    // The sprites of the board itself.
    public Sprite? AllBackgroundBoard,
        BoardInsideBackground,
        BoardInsideShadowTop;
    public BoardCellData? BoardCellData;

    // The sprites of the strip of task cards above the board.
    public Sprite? TaskAreaStand,
        TaskAreaMultipleBackground,
        TaskAreaSingleBackground,
        ProgressIconMain,
        ProgressIconStar,
        ProgressIconFill,
        ProgressIconFillMask;

    // The sprites of the item information and the inventory below the board.
    public Sprite? ItemInfoParent,
        SkipArea,
        Seperator,
        Inventory,
        InventoryOpened,
        InventoryMainUI,
        InventoryMainSpriteInternal,
        InventoryShelf,
        InventorySlot;

    // The sprites of the event's popups.
    public Sprite? PopupBackgroundSprite,
        EnergyPopupTitleSprite,
        CloseSprite,
        ItemTreePopupHeader,
        ItemTreePopupBorder;

    // The sprites of the event's offer and of its button, with discount badges.
    public Sprite? OfferBackground,
        OfferGemImage,
        OfferSaleBackground,
        OfferDiscountBackground,
        OfferPopupMainImage,
        OfferPopupEnergyImage,
        DiscountBackground,
        PacksRemainBackground;

    // The sprites of the list of the event's levels.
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

    /// <summary>The board's music, from the event's own folder.</summary>
    public SoundClipConfig? GameplaySound;
}
