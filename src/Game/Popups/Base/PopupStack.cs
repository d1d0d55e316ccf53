/*
 * Keeps two lists for the current scene, the open popups and the layers they lie in, and derives
 * the board's input and the click blocker from them. AddPopupLayer and AddToActivePopups fill the
 * lists separately, so a popup without a layer counts as open but not as covering the board. Each
 * new scene must hand over its containers through SetPopupContainers before layers are added.
 * OnCreate connects the stack to PopupManager and PopupFactory, and OnDestroy releases
 * PopupManager.
 */
using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>Manages the open popups and their layers.</summary>
public sealed partial class PopupStack : GameComponent
{
    private PopupContainers? _popupContainers;

    public PopupFactory PopupFactory { get; private set; } = null!;

    /// <summary>The open popups, the oldest first. The booster popup is included, although it has no layer.</summary>
    public List<BasePopup> ActivePopups { get; } = [];

    public List<PopupLayer> ActiveLayers { get; } = [];

    public bool HasPopupContainers => _popupContainers.IsAlive();

    public PopupBackgrounds PopupBackgrounds => PopupContainers.PopupBackgrounds;

    /// <summary>
    /// Throws until SetPopupContainers has been called. Code that may run without a popup screen
    /// can ask HasPopupContainers or FindPopupContainers instead.
    /// </summary>
    private PopupContainers PopupContainers => _popupContainers ?? throw new InvalidOperationException("The scene has no popup screen.");

    public bool IsAnyPopupActive() => ActivePopups.Count > 0;

    public int GetActivePopupCount() => ActivePopups.Count;

    /// <summary>
    /// Returns the oldest match or null. T may also be an interface that popups implement.
    /// </summary>
    public T? FindActivePopup<T>()
        where T : class
    {
        foreach (var popup in ActivePopups)
            if (popup is T wanted)
                return wanted;
        return null;
    }

    public PopupLayer? FindTopPopupLayer() => ActiveLayers.Count > 0 ? ActiveLayers[^1] : null;

    /// <summary>
    /// Goes by layers, so it can differ from TryGetNewestPopup: if the newest popup has no layer,
    /// this returns the one in the top layer below it.
    /// </summary>
    public BasePopup? FindPopupInTopLayer() => FindTopPopupLayer()?.ActivePopup;

    public T? FindPopupInTopLayer<T>()
        where T : class => FindPopupInTopLayer() as T;

    public bool TryGetNewestPopup([NotNullWhen(true)] out BasePopup? popup)
    {
        popup = ActivePopups.Count > 0 ? ActivePopups[^1] : null;
        return popup is not null;
    }

    public void AddToActivePopups(BasePopup popup)
    {
        if (!ActivePopups.Contains(popup))
            ActivePopups.Add(popup);
    }

    /// <summary>
    /// Changes the list alone. Close also removes the layer, updates the board and requests the
    /// check for due popups.
    /// </summary>
    public bool RemoveFromActivePopups(BasePopup popup) => ActivePopups.Remove(popup);

    public PopupContainers? FindPopupContainers() => HasPopupContainers ? _popupContainers : null;

    /// <summary>Sets the popup containers of a new scene and removes the popups of the old scene.</summary>
    public void SetPopupContainers(PopupContainers popupContainers)
    {
        _popupContainers = popupContainers;
        // Popups that are still alive stay in the list. The dead ones are dropped without Close,
        // so nothing is reported and no sound is played for them.
        ActivePopups.RemoveAll(popup => !popup.IsAlive());
        ActiveLayers.RemoveAll(layer => !layer.IsAlive());
    }

    public PopupLayer AddPopupLayer(PopupContainerType containerType)
    {
        var layer = PopupContainers.CreateLayer(containerType);
        ActiveLayers.Add(layer);
        // The blocker depends on the types in ActiveLayers, so it is updated after the new layer
        // is in the list.
        UpdateClickBlocker();
        return layer;
    }

    /// <summary>Removes the layer of a popup that could not be created.</summary>
    public void RemoveFailedLayer(PopupLayer layer)
    {
        // The popup may already have been listed when its creation failed. It is dropped by its
        // layer, so that no entry points to the node destroyed below.
        ActivePopups.RemoveAll(popup => popup.Layer == layer);
        ActiveLayers.Remove(layer);
        layer.Node.Destroy();
        UpdateClickBlocker();
    }

    /// <summary>Enables the board's input if no popup covers it, and disables it otherwise.</summary>
    public void UpdateBoardInputForOpenPopups(bool isPopupAdded)
    {
        // The event marks only the change between no popup and one. Adding the first gives count 1
        // and raises it, adding a second gives 2 and does not, and closing the last gives 0 and
        // raises it unless a tutorial pauses the game.
        int count = ActivePopups.Count;
        bool isFirstPopup = isPopupAdded && count == 1;
        bool isLastPopupClosed = !isPopupAdded && count == 0;
        bool raisesEvent = isFirstPopup || (isLastPopupClosed && !Tutorials.IsGamePaused);
        // Input depends on the layers and not on the popup count, so a popup without a layer
        // leaves the board interactive. Without a board scene, nothing happens.
        BoardSceneController.Instance?.BoardScreenService?.SetBoardInteractive(ActiveLayers.Count == 0, raisesEvent);
    }

    public TweenSequence StartDefaultOpeningAnimation(BasePopup popup) =>
        StartOpeningAnimation(
            popup,
            AnimationPreset.GetByName(PopupCloseAnimation.IsAnotherPopupClosing(popup) ? "PopupFollow" : "PopupOpen")
        );

    public TweenSequence StartFullScreenOpeningAnimation(BasePopup popup) =>
        StartOpeningAnimation(popup, AnimationPreset.GetByName("FullScreenOpen"));

    /// <summary>Shows or hides all popups, for example while rewards fly.</summary>
    public void SetAllPopupsVisible(bool isVisible)
    {
        foreach (var layer in ActiveLayers)
            layer.Node.SetActive(isVisible);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        PopupFactory = new(this);
        PopupManager.Initialize(this);
        Node.AddComponent<PopupEventReceiver>();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        PopupManager.Dispose();
    }

    private TweenSequence StartOpeningAnimation(BasePopup popup, AnimationPreset preset)
    {
        // A popup that fills the screen adds the duration of the close animation to its own delay:
        // a delay of 0.2 and a duration of 0.3 give 0.5.
        if (popup.HasDimBackground())
            PopupBackgrounds.FadeToTargetAlphas(popup.OpeningDelaySeconds + (popup.FillsScreen ? PopupCloseAnimation.DurationSeconds : 0));
        return popup
            .Node.GetOrAddComponent<RunningAnimations>()
            .CreateSequence()
            .AppendInParallel(preset.StartAnimation(popup.Node, popup.Node.GetOrAddComponent<Group>()));
    }

    /// <summary>
    /// One height-scaled layer anywhere in the list is enough to keep the blocker on. Call this
    /// after each addition to or removal from ActiveLayers.
    /// </summary>
    private void UpdateClickBlocker() =>
        PopupContainers.HeightScaledPopupContainer.ClickBlocker.SetActive(
            ActiveLayers.Exists(l => l.PopupContainerType == PopupContainerType.HeightScaled)
        );
}
