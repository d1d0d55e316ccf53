/*
 * Shows one portrait tile and whether it is selected or locked. A click does not touch the tile
 * itself: it raises AvatarIconSelected with the tile's ID and lock state, and a tile that receives
 * the event compares that ID with its own, so the old frame goes off as the new one comes on.
 * Initialize must run first, because both steps use the ID it stores.
 */
namespace RibbonRoom;

/// <summary>A portrait in the profile's grid.</summary>
public sealed class AvatarIcon : GameComponent, IEventReceiver<HomeScreenEvents.AvatarIconSelected>
{
    private const float LockShakeSeconds = 0.5f,
        ScaleAnimationSeconds = 0.3f;

    public Picture AvatarImage = null!;
    public Node SelectionFrame = null!,
        LockedOverlay = null!,
        LockIcon = null!;

    private string _portraitId = "";
    private bool _isLocked;

    public record struct AvatarIconOptions(string PortraitId, Sprite AvatarSprite, bool IsSelected, bool IsLocked);

    public void Initialize(AvatarIconOptions options)
    {
        Node.Name = options.PortraitId;
        _portraitId = options.PortraitId;
        _isLocked = options.IsLocked;
        AvatarImage.Sprite = options.AvatarSprite;
        SelectionFrame.SetActive(options.IsSelected);
        LockedOverlay.SetActive(options.IsLocked);
    }

    public void OnClicked() => EventBus<HomeScreenEvents.AvatarIconSelected>.Raise(new(_portraitId, _isLocked));

    /// <summary>A click on a locked portrait does not change the selection.</summary>
    public void OnEvent(HomeScreenEvents.AvatarIconSelected e)
    {
        if (!e.IsLocked)
            SelectionFrame.SetActive(e.SelectedPortraitId == _portraitId);
    }

    /// <summary>
    /// Grows from the node's present scale, so the caller sets it to 0 beforehand.
    /// </summary>
    public void PlayAppearAnimation() => Node.ScaleTo(1, ScaleAnimationSeconds).SetEase(Ease.OutBack);

    public async Task PlayUnlockAnimation()
    {
        // Cleared before the first wait, so a click during the shake already counts as a
        // selection.
        _isLocked = false;
        await LockIcon.ShakeRotation(18, LockShakeSeconds).WaitForEnd(DestroyToken);
        VisualEffects.PlayAttachedTo("TryOnPuff", Node);
        SoundEffects.Play(SoundController.Sounds.EndlessLockAnimation);
        // Hidden only after the 0.5-second shake, together with the puff and the sound.
        LockedOverlay.SetActive(false);
        await Node.PunchScale(new Vector2(0.15f), ScaleAnimationSeconds, 4).WaitForEnd(DestroyToken);
    }
}
