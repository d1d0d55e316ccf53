using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>Owns the open popups and their layers for the whole run of the game.</summary>
public sealed partial class MasterPopupService : BaseSubscriberService
{
    private PopupScreenParent? _popupScreen;

    public PopupFactory PopupFactory { get; private set; } = null!;

    /// <summary>Oldest first. The booster popup is the only one that is here without a layer.</summary>
    public List<BasePopup> ActivePopups { get; } = [];

    public List<PopupLayerContainer> ActiveLayers { get; } = [];

    public bool HasPopupScreen => _popupScreen.IsAlive();

    public PopupBackgroundManager PopupBackgroundManager => PopupScreen.PopupBackgroundManager;

    private PopupScreenParent PopupScreen => _popupScreen ?? throw new InvalidOperationException("The scene has no popup screen.");

    public bool IsAnyPopupActive() => ActivePopups.Count > 0;

    public int GetActivePopupCount() => ActivePopups.Count;

    public T? GetActivePopup<T>()
        where T : class
    {
        foreach (var popup in ActivePopups)
            if (popup is T wanted)
                return wanted;
        return null;
    }

    public PopupLayerContainer? GetLastPopupContainer() => ActiveLayers.Count > 0 ? ActiveLayers[^1] : null;

    public BasePopup? GetLastActivePopup() => GetLastPopupContainer()?.ActivePopup;

    public T? GetLastActivePopup<T>()
        where T : class => GetLastActivePopup() as T;

    public bool TryGetLatestPopup([NotNullWhen(true)] out BasePopup? popup)
    {
        popup = ActivePopups.Count > 0 ? ActivePopups[^1] : null;
        return popup is not null;
    }

    public void AddToActivePopups(BasePopup popup)
    {
        if (!ActivePopups.Contains(popup))
            ActivePopups.Add(popup);
    }

    public bool RemoveFromActivePopups(BasePopup popup) => ActivePopups.Remove(popup);

    /// <summary>Takes over a new scene's screens, and forgets what went with the old scene.</summary>
    public void SetPopupScreen(PopupScreenParent popupScreen)
    {
        _popupScreen = popupScreen;
        ActivePopups.RemoveAll(popup => !popup.IsAlive());
        ActiveLayers.RemoveAll(layer => !layer.IsAlive());
    }

    public PopupLayerContainer AddLayer(PopupParentType parentType)
    {
        var layer = PopupScreen.GetLayer(parentType);
        ActiveLayers.Add(layer);
        ArrangeHeightScaleBlocker();
        return layer;
    }

    /// <summary>Switches the board's input to fit the number of open popups.</summary>
    public void ArrangeActivePopups(bool popupAddition)
    {
        int count = ActivePopups.Count;
        bool sendEvent = popupAddition ? count == 1 : count == 0 && !IsTutorialState();
        SceneController.Instance?.GameplayContextService?.ArrangeGameplayStatus(count == 0, sendEvent);
    }

    /// <summary>One that takes another's place has no need to grow from nothing in front of it.</summary>
    public Sequence GetCommonOpeningAnimation(BasePopup popup) =>
        StartOpening(popup, AnimationLoop.Named(PopupCloseAnimation.IsBehind(popup) ? "PopupFollow" : "PopupOpen"));

    public Sequence GetFullScaledOpeningAnimation(BasePopup popup) => StartOpening(popup, AnimationLoop.Named("FullScreenOpen"));

    /// <summary>Rewards fly over an empty screen, and the popups come back behind them.</summary>
    public void SetActiveAllPopups(bool active)
    {
        foreach (var layer in ActiveLayers)
            layer.Node.SetActive(active);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register(this);
        PopupFactory = new(this);
        PopupManager.Initialize(this);
        Node.Add<PopupEventReceiver>();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        PopupManager.Dispose();
        ServiceLocator.Instance.Unregister<MasterPopupService>();
    }

    private Sequence StartOpening(BasePopup popup, AnimationLoop loop)
    {
        if (popup.UseBackground())
            PopupBackgroundManager.Fade(popup.ArrivalDelay + (popup.FillsScreen ? PopupCloseAnimation.Seconds : 0));
        return popup.Node.GetOrAdd<AnimationController>().GetSequence().Join(loop.StartAnim(popup.Node, popup.Node.GetOrAdd<Group>()));
    }

    private void ArrangeHeightScaleBlocker() =>
        PopupScreen.HeightScaledPopupScreen.Blocker.SetActive(ActiveLayers.Exists(l => l.PopupParentType == PopupParentType.HeightScaled));
}
