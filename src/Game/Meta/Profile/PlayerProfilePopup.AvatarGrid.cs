/*
 * Fills the profile's portrait grid and reacts to taps on it. The default portraits come first,
 * then those of finished characters by level, then the locked portrait of the character after
 * them. Characters finished since the last opening get a locked icon, which unlocks in an
 * animation once the popup has opened. A tap travels as an event: the popup selects the portrait
 * or shows a warning, while the icons update their own frames. Both _makeoverData and
 * _avatarEntity must be set before the icons are created.
 */
namespace RibbonRoom;

// The grid of portraits. Portraits of newly finished characters unlock with an animation.
public sealed partial class PlayerProfilePopup
{
    private const float GridScrollProgressPerSecond = 2;

    public ScrollView AvatarGridScrollView = null!;
    public Node AvatarGrid = null!;

    /// <summary>
    /// With 4 and 6, levels 1 to 3 appear unlocked, 4 and 5 play the unlock animation, and 6 is the
    /// locked one at the end. If the first number is equal or higher, as after a reset of the
    /// progress, nothing is animated and the second number alone decides.
    /// </summary>
    private void CreateAvatarIcons(int firstNewCharacterLevel, int firstUnfinishedCharacterLevel)
    {
        foreach (var id in _makeoverData.DefaultAvatarPortraits.DefaultPortraitsById.Keys)
            AddAvatarIcon(id, isLocked: false);
        var hasNewAvatars = firstNewCharacterLevel < firstUnfinishedCharacterLevel;
        if (hasNewAvatars)
        {
            AddUnlockedIconsOfCharactersBefore(firstNewCharacterLevel);
            CreateAndUnlockNewIcons(firstNewCharacterLevel, firstUnfinishedCharacterLevel);
        }
        else
        {
            AddUnlockedIconsOfCharactersBefore(firstUnfinishedCharacterLevel);
            AddNextCharacterIcon(firstUnfinishedCharacterLevel);
        }
    }

    private void AddUnlockedIconsOfCharactersBefore(int characterLevel)
    {
        for (var level = 1; level < characterLevel; level++)
            AddAvatarIcon(AvatarPortraitController.GetPortraitId(level), isLocked: false);
    }

    /// <summary>
    /// The characters are finished already, but their icons start locked because
    /// PlayUnlockAnimation removes the lock on screen.
    /// </summary>
    private void CreateAndUnlockNewIcons(int firstNewCharacterLevel, int firstUnfinishedCharacterLevel)
    {
        List<AvatarIcon> newIcons = [];
        for (var level = firstNewCharacterLevel; level < firstUnfinishedCharacterLevel; level++)
        {
            var icon = AddAvatarIcon(AvatarPortraitController.GetPortraitId(level), isLocked: true);
            if (icon != null)
                newIcons.Add(icon);
        }
        // The icon of the next character reserves its place in the grid, but becomes visible last.
        var nextCharacterIcon = AddNextCharacterIcon(firstUnfinishedCharacterLevel);
        nextCharacterIcon?.Node.SetScale(0);
        AnimateNewAvatarIcons(newIcons, nextCharacterIcon).FireAndForget();
    }

    /// <summary>
    /// Without a sprite no icon is created and the result is null, so callers must expect gaps. A
    /// given sprite replaces the lookup by ID.
    /// </summary>
    private AvatarIcon? AddAvatarIcon(string portraitId, bool isLocked, Sprite? sprite = null)
    {
        sprite ??= AvatarPortraitController.GetPortrait(portraitId).Sprite;
        if (sprite == null)
            return null;
        var icon = ViewFactory.Create<AvatarIcon>("AvatarIcon", AvatarGrid);
        var isSelected = !isLocked && portraitId == _avatarEntity.SelectedAvatarIconID;
        icon.Initialize(new(portraitId, sprite, isSelected, isLocked));
        return icon;
    }

    /// <summary>
    /// Takes the portrait from the character's finished look, at the size of the default portraits.
    /// After the last character there is none to find, and the grid ends with the finished ones.
    /// </summary>
    private AvatarIcon? AddNextCharacterIcon(int characterLevel)
    {
        var character = _makeoverData.FindCharacter(characterLevel);
        if (character == null)
            return null;
        var portrait = character.AppearanceAfterMakeover.GetPortrait(_makeoverData.DefaultAvatarPortraits.PortraitSizePixels);
        return AddAvatarIcon(AvatarPortraitController.GetPortraitId(characterLevel), isLocked: true, portrait);
    }

    private async Task AnimateNewAvatarIcons(List<AvatarIcon> newIcons, AvatarIcon? nextCharacterIcon)
    {
        var scroll = AvatarGridScrollView;
        // Initialize shrinks the popup to the grid right after the icons are created, so the jump
        // waits until that is done.
        await Async.WaitForNextFrame(DestroyToken);
        scroll.JumpToBottom();
        await WaitUntilOpeningAnimationFinished();
        // Keeps the player from scrolling away while the new icons, all at once, play their
        // animation.
        scroll.Vertical = false;
        await Task.WhenAll(newIcons.ConvertAll(icon => icon.PlayUnlockAnimation()));
        scroll.Vertical = true;

        await scroll.ScrollToBottom(GridScrollProgressPerSecond, Ease.Linear);
        // The popup may have been closed during the waits, and there may be no next character.
        if (nextCharacterIcon.IsAlive())
            nextCharacterIcon.PlayAppearAnimation();
    }

    /// <summary>
    /// With 10 characters, level 10 gives 11 once the last one is finished, so that her portrait
    /// unlocks too. Level 4 gives 4, whether or not a new character is waiting.
    /// </summary>
    private int GetLevelOfFirstUnfinishedCharacter(MetaEntity meta)
    {
        // A character counts as finished when the next one has moved in, but no character follows the last one.
        var isLastCharacterFinished = meta.WaitingNewCharacter && meta.MetaLevel == _makeoverData.Characters.Count;
        return isLastCharacterFinished ? meta.MetaLevel + 1 : meta.MetaLevel;
    }

    public void OnEvent(HomeScreenEvents.AvatarIconSelected e)
    {
        if (!e.IsLocked)
        {
            SelectAvatar(e.SelectedPortraitId);
            return;
        }

        NicknameValidator.ShowToast("key_avatar_locked_icon_warning", WarningTextPosition);
    }
}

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
        // Every icon hears of every tap, so the one selected before hides its frame here.
        if (!e.IsLocked)
            SelectionFrame.SetActive(e.SelectedPortraitId == _portraitId);
    }

    public void PlayAppearAnimation() => Node.ScaleTo(1, ScaleAnimationSeconds).SetEase(Ease.OutBack);

    public async Task PlayUnlockAnimation()
    {
        // Cleared before the animation, so a tap during it already selects the portrait.
        _isLocked = false;
        await LockIcon.PunchRotation(18, LockShakeSeconds).WaitForEnd(DestroyToken);
        VisualEffects.PlayAttachedTo("TryOnPuff", Node);
        SoundEffects.Play(SoundController.Sounds.EndlessLockAnimation);
        LockedOverlay.SetActive(false);
        await Node.PunchScale(new Vector2(0.15f), ScaleAnimationSeconds, 4).WaitForEnd(DestroyToken);
    }
}
