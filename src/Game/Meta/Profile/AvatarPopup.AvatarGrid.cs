/*
 * Fills the popup's grid and plays the unlocking of newly finished characters. CreateAvatarIcons
 * adds default portraits, then characters shown before, then newly finished ones, and last the
 * character still in progress. If there are new ones, PlayNewAvatarAnimations runs on after the
 * method has returned.
 */
namespace RibbonRoom;

// Characters finished since the last opening appear locked once, and unlock before the player's eyes.
public sealed partial class AvatarPopup
{
    private const float ScrollSpeed = 2;

    public ScrollView AvatarGridScrollView = null!;
    public Node AvatarGrid = null!;

    private void CreateAvatarIcons(int lastShownLevel, int characterLevel)
    {
        // With lastShownLevel 3 and characterLevel 5, levels 1 and 2 are added unlocked here, 3
        // and 4 are unlocked with animation below, and 5 stays locked. Math.Max prevents a
        // negative count, which Range rejects, when lastShownLevel is 0.
        var seen = Enumerable
            .Range(1, Math.Max(0, Math.Min(lastShownLevel, characterLevel) - 1))
            .Select(AvatarPortraitController.GetPortraitId);
        foreach (var id in _metaData.DefaultAvatarPortraits.DefaultPortraitsById.Keys.Concat(seen))
            AddAvatarIcon(id, isLocked: false);

        if (lastShownLevel >= characterLevel)
        {
            AddNextCharacterIcon(characterLevel);
            return;
        }

        var fresh = Enumerable
            .Range(lastShownLevel, characterLevel - lastShownLevel)
            .Select(level => AddAvatarIcon(AvatarPortraitController.GetPortraitId(level), isLocked: true))
            .OfType<AvatarIcon>()
            .ToList();
        // She appears last, but the grid keeps room for her from the start.
        var next = AddNextCharacterIcon(characterLevel);
        next?.Node.SetScale(0);
        PlayNewAvatarAnimations(fresh, next).FireAndForget();
    }

    private AvatarIcon? AddAvatarIcon(string portraitId, bool isLocked, Sprite? sprite = null)
    {
        // Without a picture there is no tile, so callers must handle null.
        if ((sprite ?? AvatarPortraitController.GetPortrait(portraitId).Sprite) is not { } picture)
            return null;
        var tile = Views.Create<AvatarIcon>("AvatarIcon", AvatarGrid);
        tile.Initialize(new(portraitId, picture, !isLocked && portraitId == _avatarEntity.SelectedAvatarIconID, isLocked));
        return tile;
    }

    /// <summary>
    /// Passes her picture after the makeover, because GetPortrait would show a character of the
    /// current level in her present outfit.
    /// </summary>
    private AvatarIcon? AddNextCharacterIcon(int characterLevel) =>
        _metaData.FindCharacter(characterLevel) is { } character
            ? AddAvatarIcon(
                AvatarPortraitController.GetPortraitId(characterLevel),
                isLocked: true,
                character.PictureAfterMakeover.GetPortrait(_metaData.DefaultAvatarPortraits.PortraitSizePixels)
            )
            : null;

    private async Task PlayNewAvatarAnimations(List<AvatarIcon> newIcons, AvatarIcon? nextCharacterIcon)
    {
        var scroll = AvatarGridScrollView;
        await Async.WaitForNextFrame(DestroyToken);
        scroll.JumpToBottom();
        await WaitUntilOpeningAnimationFinished();
        // The player cannot drag the list while the tiles unlock, all at the same time.
        scroll.Vertical = false;
        await Task.WhenAll(newIcons.ConvertAll(tile => tile.PlayUnlockAnimation()));
        scroll.Vertical = true;

        await scroll.ScrollToBottom(ScrollSpeed, Ease.Linear);
        // The tile may be null, or destroyed during the waits.
        if (nextCharacterIcon.IsAlive())
            nextCharacterIcon.PlayAppearAnimation();
    }
}
