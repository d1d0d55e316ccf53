namespace RibbonRoom;

/// <summary>A scene's popup screens, with the pool of their layers and dims. It hands itself to the popup service.</summary>
public sealed class PopupScreenParent : BaseSubscriberService
{
    private const string LayerView = "PopupLayer";

    public DefaultPopupScreenController DefaultPopupScreen = null!;
    public HeightScaledPopupScreenController HeightScaledPopupScreen = null!;
    public WorldPopupScreenController WorldPopupScreen = null!;
    public ObjectPooler LayerPool = null!;
    public PopupBackgroundManager PopupBackgroundManager = null!;

    /// <summary>While a popup is taken away: it lies in the dark of another that has just closed, so nobody sees it leave.</summary>
    public bool IsLeavingUnseen { get; private set; }

    public PopupLayerContainer GetLayer(PopupParentType parentType)
    {
        PopupScreenController screen = parentType switch
        {
            PopupParentType.HeightScaled => HeightScaledPopupScreen,
            PopupParentType.World => WorldPopupScreen,
            _ => DefaultPopupScreen,
        };
        (screen as WorldPopupScreenController)?.AdjustSettings(CurrentGame.IsBoardShown);
        var layer = LayerPool.Generate<PopupLayerContainer>(LayerView, screen.Node)!;
        layer.PopupParentType = parentType;
        layer.Node.Stretch();
        layer.Node.Rotation = 0;
        if (parentType == PopupParentType.Default)
            PopupCloseAnimation.MoveBehind(layer, screen.Node);
        return layer;
    }

    /// <summary>Destroys the popup and takes its layer and its dim back.</summary>
    public void PutAway(PopupLayerContainer layer, BasePopup popup)
    {
        IsLeavingUnseen = PopupBackgroundManager.Afterglow.Alpha >= 0.5f;
        // A picture would light up in the dark.
        if (!IsLeavingUnseen)
            PopupCloseAnimation.Play(popup, layer, DefaultPopupScreen.Node);
        if (layer.ActiveBackground is { } background)
            PopupBackgroundManager.RemoveBackground(background, isCovered: popup.FillsScreen);
        popup.Node.Destroy();
        IsLeavingUnseen = false;
        layer.ResetContainer();
        LayerPool.Restore(layer.Node);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register(this);
        LayerPool.Initialize([new(LayerView, LayerView, Max: 1)]);
        ServiceLocator.Instance.Find<MasterPopupService>()?.SetPopupScreen(this);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServiceLocator.Instance.Unregister<PopupScreenParent>();
    }
}
