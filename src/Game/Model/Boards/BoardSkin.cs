namespace VevazAzovaz.Model;

/// <summary>The look of a board's cells.</summary>
public class BoardCellData
{
    public Sprite? BackgroundDark, BackgroundWarm, SelectedImage, BackgroundDarkSquare, BackgroundWarmSquare;
    public Color DoneableColor;
}

/// <summary>The pictures with which an event's board replaces those of the views. What is left out keeps its usual picture.</summary>
public class BoardConfigurableUIData
{
    public Sprite? Inventory, InventoryOpened, ItemInfoParent, SkipArea, Seperator;
    public Sprite? SceneBackground, TopUIBackground, LongBarImage, LongBarTexture, CurrencyBackground, ShopButton;
    public Sprite? AllBackgroundBoard, BoardInsideBackground, BoardInsideShadowTop;
    public BoardCellData? BoardCellData;
    public Sprite? TaskAreaStand, TaskAreaMultipleBackground, TaskAreaSingleBackground;
    public Sprite? InventoryMainUI, InventoryMainSpriteInternal, InventoryShelf, InventorySlot;
    public Sprite? ProgressIconMain, ProgressIconStar, ProgressIconFill, ProgressIconFillMask;
    public Sprite? OfferPopupEnergyImage, OfferGemImage, OfferBackground, OfferSaleBackground, OfferDiscountBackground;
    public Sprite? PacksRemainBackground, DiscountBackground, OfferPopupMainImage;
    public Sprite? ProgressBackgroundTile, ProgressBackground, ProgressGrandPrizeBackground;
    public Sprite? ProgressInactiveStar, ProgressActiveStar, ProgressGrandPrizeStar, ProgressInactiveContainer, ProgressActiveContainer;
    public Sprite? ProgressProgressBarBorder, ProgressProgressBarGreen;
    public Sprite? TickImage, EnergyPopupTitleSprite, CloseSprite, PopupBackgroundSprite, ItemTreePopupHeader, ItemTreePopupBorder;

    /// <summary>The name of the board's own music.</summary>
    public string? GameplaySound;
}
