namespace RibbonRoom;

/// <summary>The theme of a board week on the home screen and in popups.</summary>
public class BoardWeekThemeData
{
    /// <summary>The round picture of the home icon, for events without an animated icon.</summary>
    public Sprite? Emblem;

    /// <summary>The animated figure in the home icon, and the clip that it repeats.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string? IconAnimation;
    public string MetaIconAnimName = "";

    public Sprite? EventPoint;
    public Sprite? EnergyImage;

    // The sprites of the event's popups.
    public Sprite? HeaderImage,
        PopupBorderImage,
        PopupOfferBorderImage,
        PopupBackgroundImage,
        PopupGrandPrizeBackgroundImage,
        DescriptionBackground,
        ClockBackground;
    public Color PopupTitleColor = Color.White;

    // The two halves and the clasp of the curtain between the home screen and the event's board.
    public Sprite? CurtainLeft,
        CurtainRight,
        CurtainCharBackground,
        CurtainChar;

    // Text styles, each from content/views/styles.xml.
    [ContentReference(ContentReferenceKind.Style)]
    public string? TitleFontMaterial,
        DescriptionFontMaterial,
        DescriptionTitleFontMaterial,
        InfoPopupTitleFontMaterial,
        BoardItemInfoFontMaterial,
        GrassFontMaterial,
        CurrencyFontMaterial,
        ProgressDescFontMaterial,
        GameplayProgressStarFontMaterial,
        ProgressGrandPrizeStarFontMaterial,
        ProgressLockedStarFontMaterial,
        ProgressUnLockedStarFontMaterial,
        ItemTreeTitleFontMaterial;

    /// <summary>
    /// The pictures of the event's explanation: a spawner, two equal items, their merge result, and an item that a task requires.
    /// </summary>
    public List<Sprite> InfoPictures = [];

    /// <summary>The theme of the event's board.</summary>
    [JsonIgnore]
    public BoardConfigurableUIData? BoardTheme { get; set; }

    [JsonIgnore]
    public int BoardWeekId { get; set; }

    public string EventTag => BoardWeekConfig.GetEventTag(BoardWeekId);

    public string GetText(string textKey) => Localizer.Instance.GetLocalizedStringFromBoardWeekTable(BoardWeekId, textKey);
}

public class BoardWeekBoardData : BoardData
{
    /// <summary>The sprite of the event's energy in the shop.</summary>
    public Sprite? EnergyPopupEnergy;

    /// <summary>The distance of jelly above the center of its cell, as a fraction of the cell's size.</summary>
    public float LockItemExtraOffset;

    public override Sprite? EnergyShopSprite => EnergyPopupEnergy ?? base.EnergyShopSprite;
}
