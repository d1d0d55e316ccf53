namespace RibbonRoom;

/// <summary>Animates how furniture flies to the shelf, and the change to the next room, which the save already contains.</summary>
public sealed class MiniBoardProgressAnimations : Component
{
    /// <summary>Dims the room during the animations of key and door.</summary>
    public Picture RoomDimmingPicture = null!;
    public Picture FlyingKeyPicture = null!;

    /// <summary>The flying picture of the furniture that completed the room. Pieces that fly to the shelf copy its size.</summary>
    public Picture FlyingFurniturePicture = null!;

    /// <summary>The enlarged door that fills the room, with the next room behind it.</summary>
    public Node EnlargedDoorNode = null!;
    public Picture EnlargedDoorFramePicture = null!;
    public Picture EnlargedDoorPicture = null!;
    public Picture NextRoomPicture = null!;

    /// <summary>The sorting order of objects that are shown above <see cref="RoomDimmingPicture"/> and below the key.</summary>
    private const int SortingOrderAboveDimmedRoom = 95;

    /// <summary>The longest wait for an item to land on the board.</summary>
    private const float ItemPlacementTimeoutSeconds = 2;

    /// <summary>The piece of furniture that completed the room.</summary>
    private MiniBoardItemController? _goalFurniture;

    private Node? _doorGlowEffect;
    private InputBlock? _inputBlock;

    private MiniBoardProgressionController Board => Node.GetComponent<MiniBoardProgressionController>()!;
    private MiniBoardFurnitureShelf FurnitureShelf => Board.FurnitureShelf;
    private MiniBoardItemController? DoorItem => Board.Grid.Items.FirstOrDefault(item => item.Data is ImmovableBoardItem);

    public void ShowProgress(MiniBoardItemController furniture, MiniBoardProgress progress)
    {
        if (progress.CompletedRoom is { } completedRoom)
            ShowRoomCompletion(furniture, progress.ShelfLevel, completedRoom).FireAndForget();
        else
            FlyFurnitureToShelf(furniture, progress.ShelfLevel).FireAndForget();
    }

    private async Task ShowRoomCompletion(MiniBoardItemController goalFurniture, int goalLevel, MiniBoardRoomResult completedRoom)
    {
        _goalFurniture = goalFurniture;
        Board.HintManager.EndHints();
        InputBlocker.Block(ref _inputBlock, this);
        try
        {
            await PlayRoomCompletionAnimations(goalFurniture, goalLevel, completedRoom);
        }
        finally
        {
            if (!IsDestroyed)
                FinishRoomChangeAndUnblockInput(completedRoom.IsFinalRoom);
        }
    }

    private async Task PlayRoomCompletionAnimations(MiniBoardItemController goalFurniture, int goalLevel, MiniBoardRoomResult roomResult)
    {
        var picture = goalFurniture.Data.Image;
        var from = await WaitForPlacementAndGetPosition(goalFurniture);
        foreach (var (place, grantedRewards) in roomResult.RewardsOfRemainingPresents)
            await PlayPresentOpeningAnimation(place, grantedRewards);
        if (roomResult.CurrencyForRemainingItems is { } coins)
            await AnimateItemExchangeForCoins(coins);
        await FlyPictureToShelf(picture, from, goalLevel);
        SoundEffects.Play(SoundController.Sounds.MiniBoardProgression_1);
        if (roomResult.IsFinalRoom)
            await CongratulateAndContinueInSameRoom();
        else
            await OpenDoorAndEnterNextRoom(picture, from);
    }

    private async Task CongratulateAndContinueInSameRoom()
    {
        _inputBlock?.Dispose();
        await ShowPopupUntilClosed<MiniBoardProgressionCompletedPopup>(popup => popup.Initialize(Board.Handler));
        Board.UnblockItemMoves();
        Board.HintManager.Initialize(Board);
    }

    private async Task OpenDoorAndEnterNextRoom(Sprite goalPicture, Vector2 from)
    {
        await PlayDoorUnlockAnimation();
        _inputBlock?.Dispose();
        await ShowPopupUntilClosed<MiniBoardProgressionNextRoomPopup>(popup => popup.Initialize(Board.Handler));
        InputBlocker.Block(ref _inputBlock, this);
        await PlayRoomChangeAnimation(goalPicture, from);
    }

    private Task ShowPopupUntilClosed<T>(Action<T> initialize)
        where T : BasePopup
    {
        PopupManager.Open(initialize, isAutomatic: true);
        return Async.WaitUntil(() => !PopupManager.IsPopupActive<T>(), DestroyToken);
    }

    /// <summary>Shows the room that is in the save, and unblocks the input. Also called if the animations were interrupted.</summary>
    private void FinishRoomChangeAndUnblockInput(bool isFinalRoom)
    {
        _inputBlock?.Dispose();
        foreach (var part in (Node[])[RoomDimmingPicture.Node, FlyingKeyPicture.Node, FlyingFurniturePicture.Node, EnlargedDoorNode])
            part.SetActive(false);
        if (isFinalRoom)
        {
            Board.UnblockItemMoves();
            UpdateShelfAndRewardBubble();
            return;
        }
        if (Board.AreItemMovesBlocked)
            ShowSavedProgress();
    }

    public void ShowSavedProgress()
    {
        _doorGlowEffect?.Destroy();
        Board.ShowSavedRoom();
        UpdateShelfAndRewardBubble();
    }

    private void UpdateShelfAndRewardBubble()
    {
        FurnitureShelf.ShowFurnitureAndProgress();
        Board.Handler.NotifyRewardBubbleItemsChanged();
    }

    private async Task FlyFurnitureToShelf(MiniBoardItemController furniture, int furnitureLevel)
    {
        var picture = furniture.Data.Image;
        FurnitureShelf.AnimateProgressToFurnitureLevel(furnitureLevel);
        var from = await WaitForPlacementAndGetPosition(furniture);
        await FlyPictureToShelf(picture, from, furnitureLevel);
    }

    /// <summary>Waits until the item has landed on the board, and returns its position.</summary>
    private async Task<Vector2> WaitForPlacementAndGetPosition(MiniBoardItemController item)
    {
        var cell = Board.Grid.GetPosition(item.Entity.BoardIndex)!.Cell.Node;
        await Async.WaitUntil(
            () => Vector2.DistanceSquared(item.Node.Position, cell.Position) < 0.001f,
            ItemPlacementTimeoutSeconds,
            DestroyToken
        );
        return cell.WorldPosition;
    }

    private async Task PlayPresentOpeningAnimation(Coordinate coordinate, GrantedRewards grantedRewards)
    {
        if (Board.Grid.GetPosition(coordinate) is { Item: { } present } position)
        {
            await present.Node.ScaleTo(1.25f, 0.16f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
            VisualEffects.Play("BoxBurst", position.Cell.Node.WorldPosition, Board.EffectsParent);
            present.Node.SetScale(0);
        }
        await FlyRewardsToCountersAndWait(grantedRewards);
    }

    private async Task FlyRewardsToCountersAndWait(GrantedRewards rewards)
    {
        var isLanded = false;
        rewards.FlyToCounters(() => isLanded = true);
        await Async.WaitUntil(() => isLanded, DestroyToken);
    }

    private async Task AnimateItemExchangeForCoins(GrantedRewards coins)
    {
        foreach (var item in Board.Grid.Items.Where(ShouldExchangeItemForCoins).ToList())
        {
            VisualEffects.Play("HitBurst", item.Node.WorldPosition, Board.EffectsParent);
            _ = item.Node.ScaleTo(0, 0.25f).SetEase(Ease.InBack);
        }
        SoundEffects.Play(SoundController.Sounds.GrassOpen);
        await FlyRewardsToCountersAndWait(coins);
    }

    private bool ShouldExchangeItemForCoins(MiniBoardItemController item) =>
        item != _goalFurniture && Board.Handler.IsExchangedWhenRoomIsCompleted(item.Entity);

    /// <summary>Flies a copy of the furniture's picture to its place on the shelf.</summary>
    private async Task FlyPictureToShelf(Sprite picture, Vector2 from, int furnitureLevel)
    {
        var shelfSlot = FurnitureShelf.GetShelfSlot(furnitureLevel);
        var copy = CreateFlyingFurniturePicture(picture, from);
        await copy.Node.ScaleTo(1.35f, 0.25f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
        _ = copy.Node.ScaleTo(0.6f, 0.45f).SetEase(Ease.InQuad);
        await copy.Node.Move(shelfSlot.Node.WorldPosition, 0.45f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        copy.Node.Destroy();
        await FurnitureShelf.RevealFurniturePiece(furnitureLevel);
    }

    private Picture CreateFlyingFurniturePicture(Sprite picture, Vector2 position)
    {
        var copy = new Node("FlyingFurniturePicture", FlyingFurniturePicture.Node.Parent).AddComponent<Picture>();
        copy.Sprite = picture;
        copy.Node.Size = FlyingFurniturePicture.Node.Size;
        SortingLayerManager.SetLayerAndOrder(copy.Node, layer: null, Sorting.GetLayerAndOrder(FlyingFurniturePicture.Node).Order);
        copy.Node.WorldPosition = position;
        return copy;
    }

    private async Task PlayDoorUnlockAnimation()
    {
        var middle = Board.BoardArea.WorldPosition;
        var door = DoorItem;
        DimRoom(0.45f);
        // The door stays visible above the dimmed room.
        door?.Sorting.Set(Board.GetItemSorting(SortingOrderAboveDimmedRoom));
        await FlyKeyFromShelfToRoomCenter(middle);
        await Async.Delay(0.55f, DestroyToken);
        if (door is null)
            return;
        await FlyKeyIntoDoor(door);
    }

    private async Task FlyKeyFromShelfToRoomCenter(Vector2 roomCenter)
    {
        FlyingKeyPicture.Sprite = FurnitureShelf.DoorKeyPicture.Sprite;
        FlyingKeyPicture.Node.SetActive(true);
        FlyingKeyPicture.Node.WorldPosition = FurnitureShelf.DoorKeyPicture.Node.WorldPosition;
        FlyingKeyPicture.Node.SetScale(0.4f);
        FurnitureShelf.DoorKeyBubble.SetActive(false);
        _ = FlyingKeyPicture.Node.ScaleTo(1.5f, 0.5f).SetEase(Ease.OutBack);
        await FlyingKeyPicture.Node.Move(roomCenter, 0.5f).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        VisualEffects.Play("CollectSparks", roomCenter, Board.EffectsParent);
    }

    private async Task FlyKeyIntoDoor(MiniBoardItemController door)
    {
        _doorGlowEffect = VisualEffects.PlayAttachedTo("TopLevelShine", door.Node);
        await door.Node.PunchScale(new(0.18f), 0.45f, 2).WaitForEnd(DestroyToken);
        _ = FlyingKeyPicture.Node.ScaleTo(0.5f, 0.4f).SetEase(Ease.InQuad);
        await FlyingKeyPicture.Node.Move(door.Node.WorldPosition, 0.4f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        FlyingKeyPicture.Node.SetActive(false);
        PlayDoorHitSoundAndEffect(door.Node.WorldPosition);
        await door.Node.PunchRotation(10, 0.5f, 6).WaitForEnd(DestroyToken);
    }

    /// <summary>
    /// Flies the furniture that completed the room through the door. Then the door grows and opens, and the next room appears.
    /// </summary>
    private async Task PlayRoomChangeAnimation(Sprite picture, Vector2 from)
    {
        var roomCenter = Board.BoardArea.WorldPosition;
        var door = DoorItem?.Node.WorldPosition ?? roomCenter;
        await FlyFurnitureThroughDoor(picture, from, roomCenter, door);
        ShowEnlargedDoor(door);
        await EnlargeAndOpenDoor(roomCenter);
        // The door now covers the whole old room, which hides the change.
        ShowSavedProgress();
        RoomDimmingPicture.Alpha = 0;
        await EnlargedDoorNode.GetOrAddComponent<Group>().Fade(0, 0.25f).WaitForEnd(DestroyToken);
    }

    private async Task FlyFurnitureThroughDoor(Sprite picture, Vector2 from, Vector2 roomCenter, Vector2 doorPosition)
    {
        FlyingFurniturePicture.Sprite = picture;
        FlyingFurniturePicture.Node.SetActive(true);
        FlyingFurniturePicture.Node.WorldPosition = from;
        FlyingFurniturePicture.Node.SetScale(1);
        _goalFurniture?.SetScale(0);
        _ = FlyingFurniturePicture.Node.ScaleTo(1.9f, 0.45f).SetEase(Ease.OutBack);
        await FlyingFurniturePicture.Node.Move(roomCenter, 0.45f).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        await Async.Delay(0.35f, DestroyToken);
        _ = FlyingFurniturePicture.Node.ScaleTo(0.4f, 0.35f).SetEase(Ease.InQuad);
        await FlyingFurniturePicture.Node.Move(doorPosition, 0.35f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        FlyingFurniturePicture.Node.SetActive(false);
        PlayDoorHitSoundAndEffect(doorPosition);
    }

    private void ShowEnlargedDoor(Vector2 doorPosition)
    {
        var rooms = Board.Handler.Content;
        var newRoomIndex = Board.Handler.RoomIndex;
        var oldRoomIndex = newRoomIndex - 1;
        EnlargedDoorPicture.Sprite = rooms.GetRoomTheme(oldRoomIndex).Door ?? EnlargedDoorPicture.Sprite;
        NextRoomPicture.Sprite = rooms.GetRoomTheme(newRoomIndex).Glimpse ?? NextRoomPicture.Sprite;
        EnlargedDoorNode.GetOrAddComponent<Group>().Alpha = 1;
        EnlargedDoorNode.SetActive(true);
        EnlargedDoorNode.WorldPosition = doorPosition;
        EnlargedDoorNode.SetScale(0.16f);
        EnlargedDoorPicture.Node.Scale = Vector2.One;
        NextRoomPicture.Node.SetScale(1);
        DoorItem?.SetScale(0);
        DimRoom(0.75f);
    }

    private async Task EnlargeAndOpenDoor(Vector2 roomCenter)
    {
        _ = EnlargedDoorNode.Move(roomCenter, 0.55f).SetEase(Ease.InOutSine);
        await EnlargedDoorNode.ScaleTo(1, 0.55f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
        await Async.Delay(0.25f, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.GrassOpen);
        await Tween
            .AnimateValue(1, 0.08f, 0.6f, x => EnlargedDoorPicture.Node.Scale = new(x, 1), EnlargedDoorPicture.Node)
            .SetEase(Ease.InOutSine)
            .WaitForEnd(DestroyToken);
        await Async.Delay(0.4f, DestroyToken);
        await EnlargedDoorNode.ScaleTo(3.4f, 0.55f).SetEase(Ease.InCubic).WaitForEnd(DestroyToken);
    }

    private void DimRoom(float alpha)
    {
        if (!RoomDimmingPicture.Node.Active)
            RoomDimmingPicture.Alpha = 0;
        RoomDimmingPicture.Node.SetActive(true);
        RoomDimmingPicture.Fade(alpha, 0.3f);
    }

    private void PlayDoorHitSoundAndEffect(Vector2 position)
    {
        SoundEffects.Play(SoundController.Sounds.MiniBoardProgression_1);
        VisualEffects.Play("HitBurst", position, Board.EffectsParent);
    }
}
