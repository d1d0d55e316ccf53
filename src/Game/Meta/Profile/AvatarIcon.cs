namespace RibbonRoom;

/// <summary>A portrait in the profile's grid.</summary>
public sealed class AvatarIcon : GameComponent, IEventReceiver<MetaEvents.AvatarIconSelected>
{
    private const float LockShakeSeconds = 0.5f,
        PopAnimationSeconds = 0.3f;

    public Picture AvatarImage = null!;
    public Node SelectedFrame = null!,
        LockedOverlay = null!,
        LockIcon = null!;

    private string _portraitId = "";
    private bool _isLocked;

    public record struct AvatarIconInfo(string PortraitId, Sprite AvatarSprite, bool IsSelected, bool IsLocked);

    public void Initialize(AvatarIconInfo info)
    {
        Node.Name = info.PortraitId;
        _portraitId = info.PortraitId;
        _isLocked = info.IsLocked;
        AvatarImage.Sprite = info.AvatarSprite;
        SelectedFrame.SetActive(info.IsSelected);
        LockedOverlay.SetActive(info.IsLocked);
    }

    public void OnClicked() => EventBus<MetaEvents.AvatarIconSelected>.Raise(new(_portraitId, _isLocked));

    /// <summary>A click on a locked portrait does not change the selection.</summary>
    public void OnEvent(MetaEvents.AvatarIconSelected e)
    {
        if (!e.IsLocked)
            SelectedFrame.SetActive(e.SelectedPortraitId == _portraitId);
    }

    public void PlayAppearAnimation() => Node.ScaleTo(1, PopAnimationSeconds).SetEase(Ease.OutBack);

    public async Task PlayUnlockAnimation()
    {
        _isLocked = false;
        await LockIcon.ShakeRotation(18, LockShakeSeconds).WaitForEnd(DestroyToken);
        VisualEffects.Attach("TryOnPuff", Node);
        SoundEffects.Play(SoundController.Sounds.EndlessLockAnimation);
        LockedOverlay.SetActive(false);
        await Node.PunchScale(new Vector2(0.15f), PopAnimationSeconds, 4).WaitForEnd(DestroyToken);
    }
}
