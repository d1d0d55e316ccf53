namespace RibbonRoom;

/// <summary>One face in the profile's grid.</summary>
public sealed class AvatarIcon : BaseSubscriber, IEventReceiver<MetaEvent.OnAvatarIconSelect>
{
    private const float ShakeSeconds = 0.5f,
        PopSeconds = 0.3f;

    public Picture AvatarImage = null!;
    public Node AvatarIconSelectImage = null!,
        LockedImage = null!,
        Lock = null!;

    private string _characterID = "";
    private bool _isLocked;

    public record struct AvatarIconViewInfo(string CharacterID, Sprite AvatarSprite, bool IsSelected, bool IsLocked);

    public void Initialize(AvatarIconViewInfo info)
    {
        (Node.Name, _characterID, _isLocked) = (info.CharacterID, info.CharacterID, info.IsLocked);
        AvatarImage.Sprite = info.AvatarSprite;
        AvatarIconSelectImage.SetActive(info.IsSelected);
        LockedImage.SetActive(info.IsLocked);
    }

    public void OnClick() => EventBus<MetaEvent.OnAvatarIconSelect>.Raise(new(_characterID, _isLocked));

    /// <summary>A locked face is refused, and the choice stays as it was.</summary>
    public void OnEvent(MetaEvent.OnAvatarIconSelect e)
    {
        if (!e.IsLocked)
            AvatarIconSelectImage.SetActive(e.SelectedCharacterID == _characterID);
    }

    public void PlayCreateAnimation() => Node.ScaleTo(1, PopSeconds).With(Ease.OutBack);

    public async Task PlayLockedAnimation()
    {
        _isLocked = false;
        await Lock.ShakeRotation(18, ShakeSeconds).Wait(Life);
        Effects.Attach("TryOnPuff", Node);
        SoundRaiser.Raise(SoundController.Sounds.EndlessLockAnimation);
        LockedImage.SetActive(false);
        await Node.PunchScale(new Vector2(0.15f), PopSeconds, 4).Wait(Life);
    }
}
