namespace Engine;

/// <summary>Gives way under the pointer and tells of clicks. With a picture on its node, the face sinks onto the lip.</summary>
public sealed class Button : Component, IClickHandler, IPressHandler, IHoverHandler
{
    private const float PressedOffsetShare = 3f / 48,
        HoverGrowthUnits = 20,
        HoverBrightness = 1.08f;

    private Tween? _scaleTween;
    private Sprite? _enabledSprite;
    private float _pressedOffset;
    private bool _isHovered;

    /// <summary>For the click sound.</summary>
    public static event Action<Button>? AnyClicked;

    public event Action? Clicked;

    /// <summary>What stands on the face and sinks with it.</summary>
    public Node? Content { get; set; }

    public float PressScale { get; set; } = 0.95f;

    /// <summary>Says "tap to continue": the space bar and Enter do as well.</summary>
    public bool ClicksOnAnyKey { get; set; }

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
            if (DisabledSprite is null || Node.GetComponent<Picture>() is not { } picture)
                return;
            if (!value)
                _enabledSprite = picture.Sprite;
            picture.Sprite = value ? _enabledSprite : DisabledSprite;
            SetContentDisabled(!value);
        }
    } = true;

    /// <summary>Gives what stands on the button its disabled look, or its own again.</summary>
    public void SetContentDisabled(bool isDisabled)
    {
        if (Content is null)
            return;
        Content.GetOrAddComponent<Group>().Alpha = isDisabled ? 0.6f : 1;
        foreach (var label in Content.GetComponentsInChildren<Label>())
            label.OutlineOverride = isDisabled ? DisabledOutline : null;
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
        if (!IsMostlyClipped())
            Click();
    }

    void IPressHandler.OnPress(PointerEvent pointer)
    {
        if (Interactable && !IsMostlyClipped())
            ShowPressed(pressed: true);
    }

    void IPressHandler.OnRelease(PointerEvent pointer) => ShowPressed(pressed: false);

    /// <summary>What does not give way to a press is no button to the eye.</summary>
    bool IHoverHandler.ReactsToPress => Interactable && PressScale != 1 && !ClicksOnAnyKey && !IsMostlyClipped();

    void IHoverHandler.OnHover(bool isOver)
    {
        _isHovered = isOver;
        Node.GetComponent<Picture>()?.Glow = isOver ? HoverBrightness : 1;
        ShowPressed(pressed: false);
    }

    /// <summary>Clicks the button that waits for any key, if there is one on top.</summary>
    public static void ClickAnyKeyButton()
    {
        if (Pointer.IsBlocked || Keyboard.IsTextInputActive)
            return;
        var buttons = Node.Root.GetComponentsInChildren<Button>(activeOnly: true).Where(button => button.ClicksOnAnyKey).ToList();
        foreach (var button in buttons)
        {
            var topNode = Pointer.HitTest(Camera.WorldToScreen(button.Node.WorldRect.Center));
            var isOnTop = topNode?.IsSelfOrDescendantOf(button.Node) == true;
            if (!isOnTop)
                continue;
            button.Click();
            return;
        }
    }

    internal static void Reset() => AnyClicked = null;

    private float UnpressedScale => _isHovered ? 1 + Math.Min(0.05f, HoverGrowthUnits / Math.Max(1, Node.Size.X)) : 1;

    /// <summary>
    /// True if only the edge of the button sticks out of a list: neither the middle of the button nor that of any text on it is visible.
    /// The player cannot know what such a button does, so it takes no press.
    /// </summary>
    private bool IsMostlyClipped()
    {
        var scrollView = Node.Parent?.GetComponentInParents<ScrollView>();
        while (scrollView is not null)
        {
            var labels = Node.GetComponentsInChildren<Label>(activeOnly: true);
            var isVisible = scrollView.IsMiddleVisible(Node) || labels.Exists(label => scrollView.IsMiddleVisible(label.Node));
            if (!isVisible)
                return true;
            scrollView = scrollView.Node.Parent?.GetComponentInParents<ScrollView>();
        }
        return false;
    }

    private void ShowPressed(bool pressed)
    {
        ShowPressedPicture(pressed);
        _scaleTween?.Kill();
        _scaleTween = Node.AnimatePressScale(pressed ? PressScale : UnpressedScale, pressed ? 0.08f : 0.18f)
            .SetEase(pressed ? Ease.OutQuad : Ease.OutBack)
            .UseRealTime()
            .SetTarget(this);
    }

    private void ShowPressedPicture(bool pressed)
    {
        var picture = Node.GetComponent<Picture>();
        var hasPressedPicture = picture?.Sprite is not null && picture.Sprite.PressedSprite != picture.Sprite;
        if (!hasPressedPicture)
            return;
        picture!.IsPressed = pressed;
        var offset = pressed ? Node.Size.Y * PressedOffsetShare : 0;
        Content?.AnchoredPosition -= new Vector2(0, offset - _pressedOffset);
        _pressedOffset = offset;
    }
}
