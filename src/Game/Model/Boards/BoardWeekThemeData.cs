namespace RibbonRoom;

/// <summary>
/// The theme of a board week on the home screen and in popups. The schedule and the energy values come from the event's config.
/// </summary>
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

    // The sprites of the event's popups. The popups use the event's theme on the home screen too.
    public Sprite? HeaderImage,
        PopupBorderImage,
        PopupOfferBorderImage,
        PopupBackgroundImage,
        PopupGrandPrizeBackgroundImage,
        DescriptionBackground,
        ClockBackground;
    public Color PopupTitleColor = Color.White;

    // The curtain that closes and opens while the game switches between the home screen and the event's board: its two halves, and the
    // clasp between them.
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
    /// The pictures of the event's explanation: a spawner, two equal items, the item into which they merge, and an item that a task
    /// requires.
    /// </summary>
    public List<Sprite> InfoPictures = [];

    /// <summary>The theme of the event's board.</summary>
    [JsonIgnore]
    public BoardConfigurableUIData? BoardSkin { get; set; }

    [JsonIgnore]
    public int BoardWeekIndex { get; set; }

    public string EventTag => BoardWeekHandler.GetEventTag(BoardWeekIndex);

    /// <summary>
    /// True if the event uses the player's usual energy and has no energy of its own. Once the event has started for a player, this value
    /// does not change, even if the config does.
    /// </summary>
    public bool UseDefaultEnergies =>
        CurrentGame.Player?.FindBoardWeekEntity(BoardWeekIndex)?.UseDefaultEnergy ?? Config?.UseDefaultEnergies ?? false;

    public int MaxUserEnergy => Config?.MaxUserEnergy ?? 100;
    public LevelData? Levels => Config?.Levels;
    public List<InitialCellData>? InitialPositionData => Config?.InitialPositionData;

    private BoardWeekConfig? Config => CurrentGame.Features?.BoardWeekHandler.FindWeekConfig(BoardWeekIndex);

    public long GetEnergyRefillIntervalMs() => Config?.GetEnergyRefillIntervalMs() ?? 120_000;

    public string GetText(string textKey) => Localizer.Instance.GetLocalizedStringFromBoardEventTable(BoardWeekIndex, textKey);
}

/// <summary>The board of a board week.</summary>
public class BoardWeekBoardData : BoardData
{
    /// <summary>The sprite of the event's energy in the shop.</summary>
    public Sprite? EnergyPopupEnergy;

    /// <summary>The distance by which jelly is drawn above the center of its cell, as a part of the cell's size.</summary>
    public float LockItemExtraOffset;

    public override Sprite? EnergyShopSprite => EnergyPopupEnergy ?? base.EnergyShopSprite;
}
