namespace RibbonRoom;

/// <summary>The popup containers of a scene, with the pools of their layers and backgrounds.</summary>
public sealed class PopupContainers : GameComponent
{
    private const string LayerViewName = "PopupLayer";

    public DefaultPopupContainer DefaultPopupContainer = null!;
    public HeightScaledPopupContainer HeightScaledPopupContainer = null!;
    public WorldSpacePopupContainer WorldSpacePopupContainer = null!;
    public ViewPool LayerPool = null!;
    public PopupBackgrounds PopupBackgrounds = null!;

    /// <summary>True while a popup closes without an animation, because the background of another popup is still fading out.</summary>
    public bool IsPopupClosingWithoutAnimation { get; private set; }

    public PopupLayer CreateLayer(PopupContainerType containerType)
    {
        PopupContainer container = containerType switch
        {
            PopupContainerType.HeightScaled => HeightScaledPopupContainer,
            PopupContainerType.World => WorldSpacePopupContainer,
            _ => DefaultPopupContainer,
        };
        (container as WorldSpacePopupContainer)?.MoveToBoardOrHomeScreen(CurrentGame.IsBoardShown);
        var layer = LayerPool.TakeViewCopy<PopupLayer>(LayerViewName, container.Node)!;
        layer.PopupContainerType = containerType;
        layer.Node.Stretch();
        layer.Node.Rotation = 0;
        if (containerType == PopupContainerType.Default)
            PopupCloseAnimation.MoveClosingPopupsBehindLayer(layer, container.Node);
        return layer;
    }

    /// <summary>Destroys the popup and returns its layer and background to the pool.</summary>
    public void RemovePopup(PopupLayer layer, BasePopup popup)
    {
        // Skips the closing animation while another background is fading out, because the picture of the closing popup would look brighter
        // than the popup did.
        IsPopupClosingWithoutAnimation = PopupBackgrounds.FadingOutBackground.Alpha >= 0.5f;
        RemovePopupAndBackground(layer, popup, isAnimated: !IsPopupClosingWithoutAnimation);
        IsPopupClosingWithoutAnimation = false;
        layer.ClearPopupReferences();
        LayerPool.ReturnViewCopy(layer.Node);
    }

    private void RemovePopupAndBackground(PopupLayer layer, BasePopup popup, bool isAnimated)
    {
        // If an animation fails, the popup must still disappear. Otherwise it would cover the screen.
        if (isAnimated)
            Log.RunAndLogErrors(() => PopupCloseAnimation.Play(popup, layer, DefaultPopupContainer.Node));
        if (layer.ActiveBackground is { } background)
            Log.RunAndLogErrors(() => PopupBackgrounds.RemoveBackground(background, isBehindFullScreenPopup: popup.FillsScreen));
        popup.Node.Destroy();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        LayerPool.Initialize([new(LayerViewName, LayerViewName, InitialCopyCount: 1)]);
        PopupManager.SetPopupContainers(this);
    }
}

/// <summary>The parent node of popup layers.</summary>
public abstract class PopupContainer : Component;

/// <summary>The container for popups with a dim background.</summary>
public sealed class DefaultPopupContainer : PopupContainer;

/// <summary>The container for full-height popups and toasts.</summary>
public sealed class HeightScaledPopupContainer : PopupContainer
{
    /// <summary>Blocks clicks behind the popups in this container, because they have no dim background.</summary>
    public Node ClickBlocker = null!;
}

/// <summary>The container for popups that are measured in world units.</summary>
public sealed class WorldSpacePopupContainer : PopupContainer
{
    public Vector2 PositionOnHomeScreen = new(0, 30);
    public Vector2 PositionOnBoardScreen;

    public void MoveToBoardOrHomeScreen(bool isBoardShown)
    {
        Node.WorldPosition = isBoardShown ? PositionOnBoardScreen : PositionOnHomeScreen;
        Node.Size = Camera.CurrentVisibleArea.Size;
    }
}
