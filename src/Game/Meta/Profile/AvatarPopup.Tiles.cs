/*
 * Builds the portrait tiles in a fixed order and reveals those finished since the last opening.
 * CreateTiles splits the levels by lastShown and metaLevel, AddTile makes each tile, and
 * CheckNextCharacterOpenState animates the new ones once the popup has opened.
 */
namespace RibbonRoom;

// Characters finished since the last opening appear locked once, and unlock before the player's eyes.
public sealed partial class AvatarPopup
{
    private const float ScrollSpeed = 2;

    public ScrollView AvatarIconSelectAreaScrollRect = null!;
    public Node AvatarIconContentParent = null!;

    private void CreateTiles(int lastShown, int metaLevel)
    {
        var seen = Enumerable.Range(1, Math.Max(0, Math.Min(lastShown, metaLevel) - 1)).Select(AvatarPortraitController.IdOf);
        foreach (var id in _metaData.AvatarPortraitAssetContainer.GameMainCharacterDictionary.Keys.Concat(seen))
            AddTile(id, isLocked: false);

        // No level was finished since the last opening, so the character in progress is added at
        // full size and nothing is animated.
        if (lastShown >= metaLevel)
        {
            AddTileInProgress(metaLevel);
            return;
        }

        // Starts at lastShown itself, because that level was still in progress last time: 4 and 6
        // give levels 4 and 5. ToList creates these tiles now, ahead of the one in progress.
        var fresh = Enumerable
            .Range(lastShown, metaLevel - lastShown)
            .Select(level => AddTile(AvatarPortraitController.IdOf(level), isLocked: true))
            .OfType<AvatarIcon>()
            .ToList();
        // She appears last, but the grid keeps room for her from the start.
        var next = AddTileInProgress(metaLevel);
        next?.Node.SetScale(0);
        CheckNextCharacterOpenState(fresh, next).Forget();
    }

    private AvatarIcon? AddTile(string id, bool isLocked, Sprite? sprite = null)
    {
        if ((sprite ?? Portraits.GetCachedPortrait(id).PortraitSprite) is not { } picture)
            return null;
        var tile = Views.Create<AvatarIcon>("AvatarIcon", AvatarIconContentParent);
        // A locked tile gets no selection frame, even if its ID is the saved one.
        tile.Initialize(new(id, picture, !isLocked && id == _avatar.SelectedAvatarIconID, isLocked));
        return tile;
    }

    private AvatarIcon? AddTileInProgress(int level) =>
        _metaData.GetMetaCharacter(level) is { } character
            ? AddTile(
                AvatarPortraitController.IdOf(level),
                isLocked: true,
                character.MetaCollectionCompleteCharacterProfile.Photograph(_metaData.AvatarPortraitAssetContainer.RenderTextureSize)
            )
            : null;

    private async Task CheckNextCharacterOpenState(List<AvatarIcon> fresh, AvatarIcon? next)
    {
        var scroll = AvatarIconSelectAreaScrollRect;
        // The scroll view gets one frame with the new tiles before it is moved to the bottom.
        await Async.NextFrame(Life);
        scroll.FocusToBottom();
        await WaitUntilOpeningAnimationFinished();
        scroll.Vertical = false;
        // The last tile is revealed only after all unlock animations and the scroll have ended.
        await Task.WhenAll(fresh.ConvertAll(tile => tile.PlayLockedAnimation()));
        scroll.Vertical = true;

        await scroll.FocusToBottomAsync(ScrollSpeed, Ease.Linear);
        if (next.IsAlive())
            next.PlayCreateAnimation();
    }
}
