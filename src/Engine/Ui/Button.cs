namespace Engine;

/// <summary>
/// A button that shrinks while it is pressed. If its picture has a pressed version, this version is shown and the content of the button
/// moves down.
/// </summary>
public sealed class Button : Component, IClickHandler, IPressHandler, IHoverHandler
{
    private const float PressedContentOffsetPerButtonHeight = 3f / 48,
        MaxWidthGrowthWhileHovered = 20,
        HoverBrightness = 1.08f;

    private static readonly PerGame<Action<Button>?> AnyButtonClickListeners = new(static () => null);

    private Tween? _scaleTween;
    private Sprite? _enabledSprite;
    private float _contentOffset;
    private bool _isHovered;

    /// <summary>Raised for each click on any button, for the click sound.</summary>
    public static event Action<Button>? AnyButtonClicked
    {
        add => AnyButtonClickListeners.Value += value;
        remove => AnyButtonClickListeners.Value -= value;
    }

    public event Action? Clicked;

    /// <summary>The node with the button's text and icons. It moves down while the button is pressed.</summary>
    public Node? Content { get; set; }

    public float PressScale { get; set; } = 0.95f;

    /// <summary>True if the space bar and Enter also click the button, as for "tap to continue".</summary>
    public bool ClicksOnAnyKey { get; set; }

    /// <summary>True if the button does not make the usual click sound.</summary>
    public bool Silent { get; set; }

    /// <summary>The picture that is shown while the button is not interactable.</summary>
    public Sprite? DisabledSprite { get; set; }

    /// <summary>The outline of texts on the button while <see cref="DisabledSprite"/> is shown.</summary>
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
            SetContentDimmed(!value);
        }
    } = true;

    /// <summary>Makes the content of the button look disabled or normal.</summary>
    public void SetContentDimmed(bool isDimmed)
    {
        if (Content is null)
            return;
        Content.GetOrAddComponent<Group>().Alpha = isDimmed ? 0.6f : 1;
        foreach (var label in Content.GetComponentsInChildren<Label>())
            label.OutlineColorOverride = isDimmed ? DisabledOutline : null;
    }

    public void RemoveClickListeners() => Clicked = null;

    /// <summary>Acts as if the player had clicked the button.</summary>
    public void Click()
    {
        if (!Interactable)
            return;
        Log.RunAndLogErrors(() => AnyButtonClickListeners.Value?.Invoke(this));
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
            UpdatePressedAppearance(pressed: true);
    }

    void IPressHandler.OnRelease(PointerEvent pointer) => UpdatePressedAppearance(pressed: false);

    /// <summary>A button that does not react visibly to a press does not react to hovering either.</summary>
    bool IHoverHandler.CanBeHovered => Interactable && PressScale != 1 && !ClicksOnAnyKey && !IsMostlyClipped();

    void IHoverHandler.OnHover(bool isOver)
    {
        _isHovered = isOver;
        Node.GetComponent<Picture>()?.HoverBrightness = isOver ? HoverBrightness : 1;
        UpdatePressedAppearance(pressed: false);
    }

    /// <summary>Clicks the topmost button with <see cref="ClicksOnAnyKey"/>, if there is one.</summary>
    public static void ClickTopmostButtonForAnyKey()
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

    private float UnpressedScale => _isHovered ? 1 + Math.Min(0.05f, MaxWidthGrowthWhileHovered / Math.Max(1, Node.Size.X)) : 1;

    /// <summary>True if a list clips the button so far that neither its middle nor the middle of any text on it is visible.</summary>
    private bool IsMostlyClipped()
    {
        // The texts are only checked if the middle of the button is hidden, because this method is called repeatedly while the pointer is
        // over a button.
        var scrollView = Node.Parent?.GetComponentInParents<ScrollView>();
        while (scrollView is not null)
        {
            if (!scrollView.IsMiddleOfNodeVisible(Node) && !IsAnyLabelVisibleInScrollView(scrollView))
                return true;
            scrollView = scrollView.Node.Parent?.GetComponentInParents<ScrollView>();
        }
        return false;
    }

    private bool IsAnyLabelVisibleInScrollView(ScrollView scrollView) =>
        Node.GetComponentsInChildren<Label>(activeOnly: true).Exists(label => scrollView.IsMiddleOfNodeVisible(label.Node));

    private void UpdatePressedAppearance(bool pressed)
    {
        UpdatePictureAndContentPosition(pressed);
        _scaleTween?.Kill();
        _scaleTween = Node.AnimatePressScale(pressed ? PressScale : UnpressedScale, pressed ? 0.08f : 0.18f)
            .SetEase(pressed ? Ease.OutQuad : Ease.OutBack)
            .UseRealTime()
            .SetTarget(this);
    }

    private void UpdatePictureAndContentPosition(bool pressed)
    {
        var picture = Node.GetComponent<Picture>();
        var hasPressedPicture = picture?.Sprite is not null && picture.Sprite.PressedSprite != picture.Sprite;
        if (!hasPressedPicture)
            return;
        picture!.IsPressed = pressed;
        var offset = pressed ? Node.Size.Y * PressedContentOffsetPerButtonHeight : 0;
        Content?.AnchoredPosition -= new Vector2(0, offset - _contentOffset);
        _contentOffset = offset;
    }
}
