/*
 * Plays the part of the home screen's character with a single look: it reports itself ready at
 * once, answers requests to choose or edit with a message, and turns camera requests into zoom
 * events.
 */
namespace VevazAzovaz.Meta;

/// <summary>The character on the home screen. She has one look, so there is nothing to choose or to edit.</summary>
public partial class SpineCharacterController : BaseSubscriber
{
    public Node Character = null!;
    public Node? MetaOptionPanel;

    public MetaCharacterData CharacterData { get; } =
        new() { MakeUpCameraOffsetY = 3.2f, ClothesCameraOffsetY = -0.6f, FaceCameraOffsetY = 2.8f };

    /// <summary>
    /// Only the level is used; it reaches the receivers of a zoom-in through CharacterData.
    /// </summary>
    public void Initialize(MetaEntity metaEntity, MetaData metaData, bool isInEditMode, bool isHomeScreen, bool visit) =>
        CharacterData.Level = metaEntity.MetaLevel;

    public void InitializeCharacter(int charLevel, Action? ready, bool visit, bool specialEvent)
    {
        // The callback runs before this method returns, and before the event, so the caller must
        // have its own state ready before the call.
        ready?.Invoke();
        EventBus<CanvasEvent.SpineCharInitialized>.Raise(new());
    }

    public bool IsHappy() => true;

    public bool IsEditable(int charLevel) => false;

    public void OpenOptions(MetaTaskItem task, bool isInEditMode) => PopupManager.ShowNotReady();

    public void ChangeToEditMode(bool isClothes, bool isInEditMode) => PopupManager.ShowNotReady();

    public void SetToFinalSkin(MetaTaskItem task, bool withShadow) => PopupManager.ShowNotReady();

    public void ArrangeCamera(HomeUIController.ScreenType screenType, MetaTaskItem? task, bool zoomIn, bool triggerInterstitial)
    {
        var panel = screenType == HomeUIController.ScreenType.OPTION_SELECT ? MetaOptionPanel : null;
        // Without a task, an empty one supplies the camera type, but the event still carries null.
        var camera = (task ?? new()).GetCameraType(MasterController.Instance.GameConfig);
        // Blocked before the zoom is announced, and not released by this method.
        ScreenInput.Block();
        if (zoomIn) EventBus<MetaEvent.MetaZoomIn>.Raise(new(task, panel, camera, CharacterData));
        else EventBus<MetaEvent.MetaZoomOut>.Raise(new(task, panel, camera, triggerInterstitial));
    }
}
