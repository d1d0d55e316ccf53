namespace Engine;

/// <summary>The position in a rectangle at which its content is aligned.</summary>
public enum Align
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

public static class AlignExtensions
{
    /// <summary>Returns the position as shares of the rectangle's width and height. The lower left corner is (0, 0).</summary>
    public static Vector2 ToPivot(this Align align) => new((int)align % 3 / 2f, 1 - (int)align / 3 / 2f);
}

/// <summary>Shows text in its node's rectangle. The font shrinks until the text fits, so that no language exceeds the rectangle.</summary>
public sealed partial class Label : Visual
{
    /// <summary>Text shrinks to this share of its size to keep Japanese phrases on one line.</summary>
    private const float MinFontScaleToKeepPhrasesUnsplit = 0.75f;

    private readonly TextLayout _layout = new();
    private string _text = "";
    private string? _textKey,
        _languageOfShownText;
    private LayoutSettings _layoutSettings;
    private bool _hasMissingGlyphs;
    private float _fontSizeAfterShrinking,
        _maxFontSize = float.PositiveInfinity;

    /// <summary>
    /// The names of the sprites that tags refer to by number, such as &lt;sprite=0&gt;. Other tags contain the name, as in
    /// &lt;sprite=coin&gt;.
    /// </summary>
    public static IReadOnlyDictionary<int, string> SpriteNamesByTagNumber { get; } =
        new Dictionary<int, string>
        {
            [0] = "gem",
            [1] = "coin",
            [2] = "gem",
        };

    public string Text
    {
        get => _text;
        set
        {
            _text = value ?? "";
            _textKey = null;
            FitNodeToText();
        }
    }

    /// <summary>The key of the localized text that the label shows. The text is updated when the language changes.</summary>
    public string? TextKey
    {
        get => _textKey;
        set
        {
            Text = value is null ? "" : LocalizedTexts.Get(value);
            _textKey = value;
            _languageOfShownText = LocalizedTexts.CurrentLanguage;
        }
    }

    public float FontSize { get; set; } = 48;

    /// <summary>
    /// The smallest font size to which the text may shrink, as a share of <see cref="FontSize"/>. With 1, it never shrinks.
    /// </summary>
    public float MinFontScale { get; set; } = 0.5f;

    /// <summary>The font weight: 500, 600 or 700.</summary>
    public int Weight { get; set; } = 600;
    public Align Align { get; set; } = Align.Center;
    public bool Wrap { get; set; }
    public float LineHeight { get; set; } = 1.15f;

    /// <summary>True to apply tags in the text. Set this to false for text that a player or server wrote.</summary>
    public bool ReadsTags { get; set; } = true;

    /// <summary>
    /// True if the node's width is set to the width of the text, for use in rows and columns. FitHeight does the same for the height.
    /// </summary>
    public bool FitWidth { get; set; }
    public bool FitHeight { get; set; }

    /// <summary>The width beyond which the text shrinks, if <see cref="FitWidth"/> is set.</summary>
    public float MaxWidth { get; set; } = float.PositiveInfinity;

    public int VisibleGlyphCount { get; set; } = int.MaxValue;

    public int GlyphCount => GetUpdatedLayout().Glyphs.Count;
    public int LineCount => GetUpdatedLayout().LineWidthsAndScales.Count;

    /// <summary>The size of the text at its full font size. Wrapped text is limited to the width of the node.</summary>
    public Vector2 TextSizeWithoutShrinking
    {
        get
        {
            var layout = GetUpdatedLayout();
            layout.BreakTextIntoLines(Wrap ? SizeAvailableForText.X / FontSize : float.PositiveInfinity);
            var size = new Vector2(layout.WidthOfWidestLine, layout.GetHeight(LineHeight)) * FontSize;
            layout.BreakTextIntoLines(Wrap ? SizeAvailableForText.X / _fontSizeAfterShrinking : float.PositiveInfinity);
            return size;
        }
    }

    private Vector2 SizeAvailableForText
    {
        get
        {
            var nodeSize = Node.Size;
            var width = nodeSize.X > 0 ? nodeSize.X : float.PositiveInfinity;
            if (FitWidth)
                width = MaxWidth;
            var height = nodeSize.Y > 0 ? nodeSize.Y : float.PositiveInfinity;
            if (FitHeight)
                height = float.PositiveInfinity;
            return new Vector2(width, height);
        }
    }

    /// <summary>True if one of the game's own fonts has the character. Other fonts depend on the player's system.</summary>
    public static bool CanGameFontsShowLetter(int codePoint) => Font.CanGameFontsShowLetter(codePoint);

    /// <summary>Ends early if the node is deactivated.</summary>
    public async Task RevealText(float lettersPerSecond)
    {
        VisibleGlyphCount = 0;
        var revealedGlyphs = 0f;
        while (Node.IsActiveInTree && VisibleGlyphCount < GlyphCount)
        {
            revealedGlyphs += lettersPerSecond * Time.DeltaSeconds;
            VisibleGlyphCount = (int)revealedGlyphs;
            await Async.WaitForNextFrame(DestroyToken);
        }
        VisibleGlyphCount = int.MaxValue;
    }

    /// <summary>Returns the value of the link tag around the text at this position, or null if there is no link.</summary>
    public string? FindLinkIdAt(Vector2 worldPosition)
    {
        const float Descent = 0.3f,
            GlyphHeight = 1.2f;
        var point = Node.WorldToLocal(worldPosition);
        foreach (var glyph in GetUpdatedLayout().Glyphs)
        {
            var originWithYDown = GetGlyphBaselineStart(glyph) * _fontSizeAfterShrinking + Anchor;
            var bottom = -originWithYDown.Y - Descent * _fontSizeAfterShrinking;
            var glyphArea = new Rect(
                originWithYDown.X,
                bottom,
                glyph.Advance * _fontSizeAfterShrinking,
                GlyphHeight * _fontSizeAfterShrinking
            );
            if (glyphArea.Contains(point))
                return glyph.Style.LinkId;
        }
        return null;
    }

    protected override void OnCreate() => FitNodeToText();

    protected override void LateUpdate()
    {
        if (_textKey is not null && _languageOfShownText != LocalizedTexts.CurrentLanguage)
            TextKey = _textKey;
        FitNodeToText();
    }

    private void FitNodeToText()
    {
        if (Node is null || !(FitWidth || FitHeight))
            return;
        var layout = GetUpdatedLayout();
        Node.Size = new Vector2(
            FitWidth ? layout.WidthOfWidestLine * _fontSizeAfterShrinking : Node.Size.X,
            FitHeight ? layout.GetHeight(LineHeight) * _fontSizeAfterShrinking : Node.Size.Y
        );
    }

    private TextLayout GetUpdatedLayout()
    {
        const int WeightOfAsianFonts = 600;
        // The Japanese and Korean fonts have only one weight, which is heavy. Digits beside their characters must not be thinner.
        var weight = LocalizedTexts.CurrentLanguage is "ja" or "ko" ? Math.Max(Weight, WeightOfAsianFonts) : Weight;
        var settings = GetLayoutSettings(weight);
        if (settings == _layoutSettings)
            return _layout;
        _layoutSettings = settings;
        RichText.ParseIntoGlyphs(_text, ReadsTags, weight, FontSize, _layout.Glyphs);
        _hasMissingGlyphs = _layout.Glyphs.Exists(static letter =>
            letter.CodePoint > ' ' && letter.Font.GetGlyphAndAdvance(letter.CodePoint).Glyph == 0
        );
        ShrinkFontUntilTextFits();
        return _layout;
    }

    private LayoutSettings GetLayoutSettings(int weight) =>
        new(
            _text,
            FontSize,
            _maxFontSize,
            MinFontScale,
            weight,
            Wrap,
            ReadsTags,
            LineHeight,
            SizeAvailableForText,
            FallbackFontRevision: _hasMissingGlyphs ? Font.FallbackFontRevision : 0
        );

    private readonly record struct LayoutSettings(
        string Text,
        float FontSize,
        float MaxFontSize,
        float MinFontScale,
        int Weight,
        bool Wrap,
        bool ReadsTags,
        float LineHeight,
        Vector2 SizeAvailableForText,
        int FallbackFontRevision
    );
}
