namespace Engine;

/// <summary>Gives way under the pointer and tells of clicks. With a picture on its node, the face sinks onto the lip.</summary>
public sealed class Button : Component, IClickHandler, IPressHandler
{
    private const float FaceTravel = 3f / 48;

    private Tween? _motion;
    private Sprite? _enabledSprite;
    private float _squeeze = 1,
        _sunk;

    /// <summary>For the click sound.</summary>
    public static event Action<Button>? AnyClicked;

    public event Action? Clicked;

    /// <summary>What stands on the face and sinks with it.</summary>
    public Node? Content { get; set; }

    public float PressScale { get; set; } = 0.95f;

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

    void IClickHandler.OnClick(PointerEvent pointer) => Click();

    void IPressHandler.OnPress(PointerEvent pointer)
    {
        if (Interactable)
            Show(pressed: true);
    }

    void IPressHandler.OnRelease(PointerEvent pointer) => Show(pressed: false);

    internal static void Reset() => AnyClicked = null;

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
        _motion = Tween
            .Value(_squeeze, pressed ? PressScale : 1, pressed ? 0.08f : 0.18f, Squeeze, Node)
            .With(pressed ? Ease.OutQuad : Ease.OutBack)
            .RealTime()
            .KnownBy(this);
    }

    // Kept apart from the node's scale, so that a press never disturbs a pulse or a pop.
    private void Squeeze(float scale) => Node.Squeeze = _squeeze = scale;
}
