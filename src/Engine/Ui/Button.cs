namespace Engine;

/// <summary>Gives way under the pointer and tells of clicks. With a picture on its node, the face sinks onto the lip.</summary>
public sealed class Button : Component, IClickHandler, IPressHandler, IHoverHandler
{
    private const float FaceTravel = 3f / 48,
        HoverGrowth = 20,
        HoverGlow = 1.08f;

    private Tween? _motion;
    private Sprite? _enabledSprite;
    private float _sunk;
    private bool _isHovered;

    /// <summary>For the click sound.</summary>
    public static event Action<Button>? AnyClicked;

    public event Action? Clicked;

    /// <summary>What stands on the face and sinks with it.</summary>
    public Node? Content { get; set; }

    public float PressScale { get; set; } = 0.95f;

    /// <summary>Says "tap to continue": the space bar and Enter do as well.</summary>
    public bool AnswersKeys { get; set; }

    /// <summary>Makes its own sound, or none.</summary>
    public bool Silent { get; set; }

    /// <summary>Shown instead of the usual picture while it is not interactable.</summary>
    public Sprite? DisabledSprite { get; set; }

    /// <summary>The outline that its letters have on <see cref="DisabledSprite"/>.</summary>
    public Color? DisabledOutline { get; set; }

    public bool Interactable
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            if (DisabledSprite is null || Node.Get<Picture>() is not { } picture)
                return;
            if (!value)
                _enabledSprite = picture.Sprite;
            picture.Sprite = value ? _enabledSprite : DisabledSprite;
            MuteContent(!value);
        }
    } = true;

    /// <summary>Gives what stands on the button its disabled look, or its own again.</summary>
    public void MuteContent(bool isMuted)
    {
        if (Content is null)
            return;
        Content.GetOrAdd<Group>().Alpha = isMuted ? 0.6f : 1;
        foreach (var label in Content.GetAllInChildren<Label>())
            label.MutedOutline = isMuted ? DisabledOutline : null;
    }

    public void ClearListeners() => Clicked = null;

    /// <summary>As if the player had.</summary>
    public void Click()
    {
        if (!Interactable)
            return;
        AnyClicked?.Invoke(this);
        Clicked?.Invoke();
    }

    void IClickHandler.OnClick(PointerEvent pointer)
    {
        if (!IsCutOff())
            Click();
    }

    void IPressHandler.OnPress(PointerEvent pointer)
    {
        if (Interactable && !IsCutOff())
            Show(pressed: true);
    }

    void IPressHandler.OnRelease(PointerEvent pointer) => Show(pressed: false);

    /// <summary>What does not give way to a press is no button to the eye.</summary>
    bool IHoverHandler.AnswersPress => Interactable && PressScale != 1 && !AnswersKeys && !IsCutOff();

    void IHoverHandler.OnHover(bool isOver)
    {
        _isHovered = isOver;
        Node.Get<Picture>()?.Glow = isOver ? HoverGlow : 1;
        Show(pressed: false);
    }

    /// <summary>Clicks the button that waits for any key, if there is one on top.</summary>
    public static void AnswerKey()
    {
        if (Pointer.Blocked || Keyboard.WantsText)
            return;
        foreach (var button in Node.Root.GetAllInChildren<Button>(activeOnly: true).Where(button => button.AnswersKeys).ToList())
            if (Pointer.HitTest(Camera.ToScreen(button.Node.WorldRect.Center))?.IsWithin(button.Node) == true)
            {
                button.Click();
                return;
            }
    }

    internal static void Reset() => AnyClicked = null;

    private float RestScale => _isHovered ? 1 + Math.Min(0.05f, HoverGrowth / Math.Max(1, Node.Size.X)) : 1;

    /// <summary>
    /// True if only the edge of the button sticks out of a list: neither the middle of the button nor that of any text on it is visible.
    /// The player cannot know what such a button does, so it takes no press.
    /// </summary>
    private bool IsCutOff()
    {
        for (var list = Node.Parent?.GetInParents<ScrollView>(); list is not null; list = list.Node.Parent?.GetInParents<ScrollView>())
        {
            var labels = Node.GetAllInChildren<Label>(activeOnly: true);
            if (!list.IsMiddleVisible(Node) && !labels.Any(label => list.IsMiddleVisible(label.Node)))
                return true;
        }
        return false;
    }

    private void Show(bool pressed)
    {
        if (Node.Get<Picture>() is { Sprite: { } sprite } picture && sprite.Pressed != sprite)
        {
            picture.IsPressed = pressed;
            var sunk = pressed ? Node.Size.Y * FaceTravel : 0;
            Content?.AnchoredPosition -= new Vector2(0, sunk - _sunk);
            _sunk = sunk;
        }
        _motion?.Kill();
        _motion = Node.SqueezeTo(pressed ? PressScale : RestScale, pressed ? 0.08f : 0.18f)
            .With(pressed ? Ease.OutQuad : Ease.OutBack)
            .RealTime()
            .KnownBy(this);
    }
}
