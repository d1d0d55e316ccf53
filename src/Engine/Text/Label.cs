namespace Engine;

/// <summary>Where something stands in a rectangle.</summary>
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

public static class Aligns
{
    /// <summary>As shares of width and height, from the lower left.</summary>
    public static Vector2 ToShares(this Align align) => new((int)align % 3 / 2f, 1 - (int)align / 3 / 2f);
}

/// <summary>Text in its node's rectangle. It shrinks until it fits, so that no language runs over the edge.</summary>
public sealed partial class Label : Visual
{
    /// <summary>Down to this share of its size a text shrinks to keep Japanese phrases whole; smaller than that it is better torn than tiny.</summary>
    private const float WholePhrases = 0.75f;

    private readonly TextLayout _layout = new();
    private string _text = "";
    private string? _key,
        _keyLanguage;
    private Setting _set;
    private bool _hasBoxes;
    private float _shownSize,
        _largest = float.PositiveInfinity;

    /// <summary>The pictures behind tags such as &lt;sprite=0&gt;; others are named: &lt;sprite=coin&gt;.</summary>
    public static Dictionary<int, string> NumberedSprites { get; } =
        new()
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
            (_text, _key) = (value ?? "", null);
            FitNode();
        }
    }

    /// <summary>Shows the text of a key, in whichever language is chosen.</summary>
    public string? Key
    {
        get => _key;
        set
        {
            Text = value is null ? "" : LocalizedTexts.Get(value);
            (_key, _keyLanguage) = (value, LocalizedTexts.Language);
        }
    }

    public float FontSize { get; set; } = 48;

    /// <summary>The share of <see cref="FontSize"/> down to which it shrinks; 1 never shrinks.</summary>
    public float Shrink { get; set; } = 0.5f;

    /// <summary>500, 600 or 700.</summary>
    public int Weight { get; set; } = 600;
    public Align Align { get; set; } = Align.Center;
    public bool Wrap { get; set; }
    public float LineHeight { get; set; } = 1.15f;

    /// <summary>Off for what a player or a server wrote.</summary>
    public bool Tags { get; set; } = true;

    /// <summary>The node takes the text's width or height, as rows and columns like it.</summary>
    public bool FitWidth { get; set; }
    public bool FitHeight { get; set; }

    /// <summary>With <see cref="FitWidth"/>: beyond this the text shrinks instead.</summary>
    public float MaxWidth { get; set; } = float.PositiveInfinity;

    public int VisibleLetters { get; set; } = int.MaxValue;

    public int LetterCount => Laid().Letters.Count;
    public int LineCount => Laid().Lines.Count;

    /// <summary>The font size after shrinking.</summary>
    public float ShownFontSize
    {
        get
        {
            Laid();
            return _shownSize;
        }
    }

    /// <summary>What the text takes at its full size; wrapped text keeps the node's width as its limit.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            var layout = Laid();
            layout.Break(Wrap ? Room.X / FontSize : float.PositiveInfinity);
            var size = new Vector2(layout.Width, layout.Height(LineHeight)) * FontSize;
            layout.Break(Wrap ? Room.X / _shownSize : float.PositiveInfinity);
            return size;
        }
    }

    /// <summary>Even at its smallest it is larger than its node.</summary>
    public bool Overflows => !Fits(Laid(), _shownSize);

    private Vector2 Room =>
        new(
            FitWidth ? MaxWidth
                : Node.Size.X > 0 ? Node.Size.X
                : float.PositiveInfinity,
            FitHeight || Node.Size.Y <= 0 ? float.PositiveInfinity : Node.Size.Y
        );

    /// <summary>Whether one of the game's own fonts has the letter; any other depends on the player's system.</summary>
    public static bool HasLetter(int letter) => Font.ComesWithTheGame(letter);

    /// <summary>Texts that are read together all become as small as the one that has least room.</summary>
    public static void Match(IReadOnlyCollection<Label> labels)
    {
        foreach (var label in labels)
            label._largest = float.PositiveInfinity;
        var size = labels.Min(label => label.ShownFontSize);
        foreach (var label in labels)
            label._largest = size;
    }

    /// <summary>Shows letter after letter. Ends early when the node is switched off.</summary>
    public async Task Reveal(float lettersPerSecond)
    {
        VisibleLetters = 0;
        for (var shown = 0f; Node.IsActiveInTree && VisibleLetters < LetterCount; await Async.NextFrame(Life))
            VisibleLetters = (int)(shown += lettersPerSecond * Time.Delta);
        VisibleLetters = int.MaxValue;
    }

    /// <summary>The value of the link tag under a point of the world.</summary>
    public string? LinkAt(Vector2 world)
    {
        var point = Node.ToLocal(world);
        foreach (var letter in Laid().Letters)
        {
            var origin = Origin(letter) * _shownSize + Anchor;
            if (new Rect(origin.X, -origin.Y - 0.3f * _shownSize, letter.Advance * _shownSize, 1.2f * _shownSize).Contains(point))
                return letter.Style.Link;
        }
        return null;
    }

    protected override void OnCreate() => FitNode();

    protected override void LateUpdate()
    {
        if (_key is not null && _keyLanguage != LocalizedTexts.Language)
            Key = _key;
        FitNode();
    }

    private void FitNode()
    {
        if (Node is null || !(FitWidth || FitHeight))
            return;
        var layout = Laid();
        Node.Size = new Vector2(
            FitWidth ? layout.Width * _shownSize : Node.Size.X,
            FitHeight ? layout.Height(LineHeight) * _shownSize : Node.Size.Y
        );
    }

    private TextLayout Laid()
    {
        // The Japanese and Korean fonts know only one, heavy weight: digits among their letters are no thinner.
        var weight = LocalizedTexts.Language is "ja" or "ko" ? Math.Max(Weight, 600) : Weight;
        var setting = new Setting(_text, FontSize, _largest, Shrink, weight, Wrap, Tags, LineHeight, Room, _hasBoxes ? Font.Finds : 0);
        if (setting == _set)
            return _layout;
        _set = setting;
        RichText.Read(_text, Tags, weight, FontSize, _layout.Letters);
        _hasBoxes = _layout.Letters.Exists(static letter => letter.Code > ' ' && letter.Font.Letter(letter.Code).Glyph == 0);
        for (_shownSize = MathF.Min(FontSize, _largest); ; _shownSize = MathF.Max(_shownSize * 0.96f, FontSize * Shrink))
        {
            _layout.Break(Wrap ? Room.X / _shownSize : float.PositiveInfinity);
            if (Fits(_layout, _shownSize) || _shownSize <= FontSize * MathF.Max(Shrink, 0.1f))
                return _layout;
        }
    }

    // A single line may be as tall as it likes: its box is often drawn tight round the letters.
    private bool Fits(TextLayout layout, float size) =>
        !layout.BrokeAWord
        && !(layout.ToreAPhrase && size > FontSize * WholePhrases)
        && layout.Width * size <= Room.X * 1.001f
        && (layout.Lines.Count < 2 || layout.Height(LineHeight) * size <= Room.Y * 1.02f);

    private readonly record struct Setting(
        string Text,
        float FontSize,
        float Largest,
        float Shrink,
        int Weight,
        bool Wrap,
        bool Tags,
        float LineHeight,
        Vector2 Room,
        int FontFinds
    );
}
