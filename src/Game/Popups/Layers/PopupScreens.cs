namespace RibbonRoom;

/// <summary>The popup screens of a scene, with the pools of their layers and backgrounds.</summary>
public sealed class PopupScreens : GameServiceComponent
{
    private const string LayerViewName = "PopupLayer";

    public DefaultPopupScreen DefaultPopupScreen = null!;
    public HeightScaledPopupScreen HeightScaledPopupScreen = null!;
    public WorldPopupScreen WorldPopupScreen = null!;
    public ViewPoolWithTags LayerPool = null!;
    public PopupBackgrounds PopupBackgrounds = null!;

    /// <summary>True while a popup closes without an animation, because the background of another one is still fading out.</summary>
    public bool IsPopupClosingWithoutAnimation { get; private set; }

    public PopupLayer CreateLayer(PopupScreenType screenType)
    {
        PopupScreen screen = screenType switch
        {
            PopupScreenType.HeightScaled => HeightScaledPopupScreen,
            PopupScreenType.World => WorldPopupScreen,
            _ => DefaultPopupScreen,
        };
        (screen as WorldPopupScreen)?.MoveToBoardOrHomeScreen(CurrentGame.IsBoardShown);
        var layer = LayerPool.TakeViewCopy<PopupLayer>(LayerViewName, screen.Node)!;
        layer.PopupScreenType = screenType;
        layer.Node.Stretch();
        layer.Node.Rotation = 0;
        if (screenType == PopupScreenType.Default)
            PopupCloseAnimation.MoveClosingPopupsBehindLayer(layer, screen.Node);
        return layer;
    }

    /// <summary>Destroys the popup and returns its layer and background to the pool.</summary>
    public void RemovePopup(PopupLayer layer, BasePopup popup)
    {
        // The captured picture of a popup behind a fading background would be brighter than the dimmed popup.
        IsPopupClosingWithoutAnimation = PopupBackgrounds.FadingOutBackground.Alpha >= 0.5f;
        RemovePopupAndBackground(layer, popup, isAnimated: !IsPopupClosingWithoutAnimation);
        IsPopupClosingWithoutAnimation = false;
        layer.ClearPopup();
        LayerPool.ReturnViewCopy(layer.Node);
    }

    private void RemovePopupAndBackground(PopupLayer layer, BasePopup popup, bool isAnimated)
    {
        if (isAnimated)
            PopupCloseAnimation.Play(popup, layer, DefaultPopupScreen.Node);
        if (layer.ActiveBackground is { } background)
            PopupBackgrounds.RemoveBackground(background, isBehindFullScreenPopup: popup.FillsScreen);
        popup.Node.Destroy();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register(this);
        LayerPool.Initialize([new(LayerViewName, LayerViewName, InitialCopyCount: 1)]);
        ServiceLocator.Instance.Find<PopupStack>()?.SetPopupScreens(this);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServiceLocator.Instance.Unregister<PopupScreens>();
    }
}
