/*
 * Plays the passage from a finished room to the next one, or the congratulation in the last room.
 * ProcessBoardLevelUp freezes the board, has the handler change the record, and then awaits the
 * scenes in order: payouts, the flight to the shelf, the key, the popup and the door. Its finally
 * block calls Arrive, which clears the stage and enters the new room if the scenes broke off
 * before doing so. The scenes share the stage pictures, _piece, _doorLight and the input lock
 * _hold. FlyToShelf is a separate, shorter path that sends a piece to the shelf without leaving
 * the room.
 */
namespace RibbonRoom;

// From one room to the next. The record is there already; what follows only tells of it.
public sealed partial class MiniBoardProgressionController
{
    /// <summary>Dims the room while key and door are on stage.</summary>
    public Picture ScreenFade = null!;
    public Picture FlyingKey = null!;

    /// <summary>The piece on its way, to the shelf or through the door.</summary>
    public Picture FlyingItem = null!;

    /// <summary>The door as it fills the room, with what can be seen behind it.</summary>
    public Node Gate = null!;
    public Picture GateFrame = null!;
    public Picture GateLeaf = null!;
    public Picture GateGlimpse = null!;

    /// <summary>Between <see cref="ScreenFade"/> and the key.</summary>
    private const int AboveTheDark = 95;

    /// <summary>No piece takes longer to come down.</summary>
    private const float LandingSeconds = 2;

    /// <summary>What the room wanted.</summary>
    private MiniBoardItemController? _piece;

    /// <summary>Around the door that she has won the key for.</summary>
    private Node? _doorLight;

    /// <summary>
    /// Null when the board holds no fixed item, so the scenes below must manage without a door.
    /// </summary>
    private MiniBoardItemController? Door => Items.FirstOrDefault(item => item.Data is BoardItemStaticInteractable);

    private async Task ProcessBoardLevelUp(MiniBoardItemController piece)
    {
        // Read before the record changes. Afterwards House already describes the next room, while
        // the flight to the shelf still needs this room's goal.
        var (kind, picture, target) = (piece.Entity.ToItemInfo(), piece.Data.Image, House.TargetItemLevel);
        (IsFrozen, _piece) = (true, piece);
        HintManager.Quit();
        Handler.SetAnimationState(true);
        ScreenInput.Hold(ref _hold, this);
        // The record moves on before the first wait. If a scene is cancelled later, the progress
        // has already been made.
        var finished = House.TryProcessBoardLevelUp(kind);
        try
        {
            // The resting place is kept, because both the flight to the shelf and the one through
            // the door start there.
            var from = await WaitForLanding(piece);
            foreach (var (place, paid) in finished.Presents)
                await OpenLeftPresent(place, paid);
            if (finished.Furniture is { } coins)
                await ExchangeFurniture(coins);
            await Fly(picture, from, ItemProgress.GetCurrentProgressBarItem(target), target);
            SoundRaiser.Raise(SoundController.Sounds.MiniBoardProgression_1);
            if (finished.IsLast)
            {
                // Input is released so that the player can answer the popup. On the way to a next
                // room it is held again for the door scene.
                _hold?.Dispose();
                await MiniBoardProgressionBoardCongratsPopup.Show(House, Life);
                IsFrozen = false;
                // The hints were stopped at the start, and since the room is not rebuilt here,
                // they must be started again.
                HintManager.Initialize(this);
                return;
            }
            await PlayKeyMoveGateAnimation();
            _hold?.Dispose();
            await MiniBoardProgressionBoardNoticePopup.Show(House, Life);
            ScreenInput.Hold(ref _hold, this);
            await PlayGateComeScreenAnimation(picture, from);
        }
        finally
        {
            Handler.SetAnimationState(false);
            // A destroyed controller has no stage left to tidy up, so Arrive is skipped.
            if (!IsDestroyed)
                Arrive(finished.IsLast);
        }
    }

    /// <summary>However the way went, the player stands in the room that the record names.</summary>
    private void Arrive(bool isSameRoom)
    {
        _hold?.Dispose();
        foreach (var part in (Node[])[ScreenFade.Node, FlyingKey.Node, FlyingItem.Node, Gate])
            part.SetActive(false);
        // IsFrozen is still set if an exception cut the scenes short before EnterRoom, for
        // instance during the key's flight. The new room is then built here without the door
        // scene.
        if (!isSameRoom && IsFrozen)
            EnterRoom();
        // Cleared before ShowGoal, because the reward area ignores its update events while the
        // board is frozen.
        IsFrozen = false;
        if (isSameRoom)
            ShowGoal();
    }

    private void EnterRoom()
    {
        // The light belongs to the old room's door, so it goes before the new room is built.
        _doorLight?.Destroy();
        Build();
        ShowGoal();
    }

    private void ShowGoal()
    {
        ItemProgress.ShowRoom();
        Handler.TellOfRewards();
    }

    private async Task FlyToShelf(MiniBoardItemController piece, int level)
    {
        var picture = piece.Data.Image;
        // The bar starts at once and runs while the piece may still be landing; the flight itself
        // waits.
        ItemProgress.RunTo(level);
        await Fly(picture, await WaitForLanding(piece), ItemProgress.GetCurrentProgressBarItem(level), level);
    }

    /// <summary>Tells where a piece lies that may still be on its way out of the bubble.</summary>
    private async Task<Vector2> WaitForLanding(MiniBoardItemController piece)
    {
        var cell = GetPosition(piece.Entity.BoardIndex)!.Cell.Node;
        // Compares squared distances, so the piece counts as landed within about 0.03 units of its
        // cell: 0.03 squared is 0.0009 and passes, 0.04 squared is 0.0016 and does not.
        // LandingSeconds limits the wait.
        await Async.Until(() => Vector2.DistanceSquared(piece.Node.Position, cell.Position) < 0.001f, LandingSeconds, Life);
        return cell.WorldPosition;
    }

    private async Task OpenLeftPresent(Coordinate place, GrantedRewards paid)
    {
        // If no item stands at that place, the bursting box is skipped but the payment still
        // flies.
        if (GetPosition(place) is { Item: { } present } position)
        {
            await present.Node.ScaleTo(1.25f, 0.16f).With(Ease.OutBack).Wait(Life);
            Effects.Play("BoxBurst", position.Cell.Node.WorldPosition, EffectParent);
            present.Node.SetScale(0);
        }
        var isLanded = false;
        // Fly reports its end through a callback, which the flag turns into something that can be
        // awaited.
        paid.Fly(() => isLanded = true);
        await Async.Until(() => isLanded, Life);
    }

    /// <summary>What stays behind bursts into coins.</summary>
    private async Task ExchangeFurniture(GrantedRewards coins)
    {
        foreach (var item in Items.ToList())
        {
            // Spared are the goal piece, items of other sets and items that IsPlayers rejects. The
            // loop merely shows the exchange; the coins were settled beforehand.
            if (
                item == _piece
                || item.Entity.SetID != House.ExtraConfig.MainItemSetID
                || !MiniBoardProgressionHandler.IsPlayers(item.Entity)
            )
                continue;
            Effects.Play("HitBurst", item.Node.WorldPosition, EffectParent);
            // Not awaited, so that all pieces shrink together and one flight of coins follows for
            // the lot.
            _ = item.Node.ScaleTo(0, 0.25f).With(Ease.InBack);
        }
        SoundRaiser.Raise(SoundController.Sounds.GrassOpen);
        var isLanded = false;
        coins.Fly(() => isLanded = true);
        await Async.Until(() => isLanded, Life);
    }

    /// <summary>A copy of the piece flies up into its place on the shelf.</summary>
    private async Task Fly(Sprite picture, Vector2 from, MiniBoardProgressionItemProgressBarItem cell, int level)
    {
        // A fresh copy leaves FlyingItem free for the door scene and lets several flights overlap.
        // It borrows only size, parent and sorting order from it.
        var copy = new Node("FlyingPiece", FlyingItem.Node.Parent).Add<Picture>();
        copy.Sprite = picture;
        copy.Node.Size = FlyingItem.Node.Size;
        SortingLayerManager.SetObjectSortingData(copy.Node, layer: null, Sorting.Of(FlyingItem.Node).Order);
        copy.Node.WorldPosition = from;
        await copy.Node.ScaleTo(1.35f, 0.25f).With(Ease.OutBack).Wait(Life);
        // Shrinking and moving both take 0.45 seconds, so awaiting the move is enough before the
        // copy is destroyed.
        _ = copy.Node.ScaleTo(0.6f, 0.45f).With(Ease.InQuad);
        await copy.Node.Move(cell.Node.WorldPosition, 0.45f).With(Ease.InQuad).Wait(Life);
        copy.Node.Destroy();
        await ItemProgress.Open(level);
    }

    /// <summary>The key comes down from the shelf, shows itself and turns in the door.</summary>
    private async Task PlayKeyMoveGateAnimation()
    {
        var (middle, door) = (Field.WorldPosition, Door);
        Dim(0.45f);
        // From the start she sees what the key is for.
        door?.SetSortingData(ItemSorting(AboveTheDark));
        FlyingKey.Sprite = ItemProgress.KeyImage.Sprite;
        FlyingKey.Node.SetActive(true);
        // The flying key takes the shelf key's place before the bubble is hidden, so it seems to
        // be the same key.
        FlyingKey.Node.WorldPosition = ItemProgress.KeyImage.Node.WorldPosition;
        FlyingKey.Node.SetScale(0.4f);
        ItemProgress.Bubble.SetActive(false);
        _ = FlyingKey.Node.ScaleTo(1.5f, 0.5f).With(Ease.OutBack);
        await FlyingKey.Node.Move(middle, 0.5f).With(Ease.OutCubic).Wait(Life);
        Effects.Play("CollectSparks", middle, EffectParent);
        await Async.Delay(0.55f, Life);
        // Without a door the key stays in the middle until Arrive hides it.
        if (door is null)
            return;
        _doorLight = Effects.Attach("TopLevelShine", door.Node);
        await door.Node.PunchScale(new(0.18f), 0.45f, 2).Wait(Life);
        _ = FlyingKey.Node.ScaleTo(0.5f, 0.4f).With(Ease.InQuad);
        await FlyingKey.Node.Move(door.Node.WorldPosition, 0.4f).With(Ease.InBack).Wait(Life);
        FlyingKey.Node.SetActive(false);
        Strike(door.Node.WorldPosition);
        await door.Node.PunchRotation(10, 0.5f, 6).Wait(Life);
    }

    /// <summary>The piece goes ahead; then the door grows, opens, and the next room is behind it.</summary>
    private async Task PlayGateComeScreenAnimation(Sprite picture, Vector2 from)
    {
        // If there is no door, the middle of the field serves as the place where the piece
        // vanishes and the gate appears.
        var (middle, door) = (Field.WorldPosition, Door?.Node.WorldPosition ?? Field.WorldPosition);
        FlyingItem.Sprite = picture;
        FlyingItem.Node.SetActive(true);
        FlyingItem.Node.WorldPosition = from;
        FlyingItem.Node.SetScale(1);
        // The piece on the board is hidden as FlyingItem takes its place, so that two are not
        // seen.
        _piece?.SetScale(0);
        _ = FlyingItem.Node.ScaleTo(1.9f, 0.45f).With(Ease.OutBack);
        await FlyingItem.Node.Move(middle, 0.45f).With(Ease.OutCubic).Wait(Life);
        await Async.Delay(0.35f, Life);
        _ = FlyingItem.Node.ScaleTo(0.4f, 0.35f).With(Ease.InQuad);
        await FlyingItem.Node.Move(door, 0.35f).With(Ease.InQuad).Wait(Life);
        FlyingItem.Node.SetActive(false);
        Strike(door);

        var rooms = House.Content;
        // The record has already moved on, so the room being left is one index back: entering
        // index 1 uses the door of room 0 and the glimpse of room 1. A room without such a picture
        // keeps the sprite already set.
        GateLeaf.Sprite = rooms.RoomOf(House.BoardIndex - 1).Door ?? GateLeaf.Sprite;
        GateGlimpse.Sprite = rooms.RoomOf(House.BoardIndex).Glimpse ?? GateGlimpse.Sprite;
        var whole = Gate.GetOrAdd<Group>();
        // The gate is reused, and the last passage left it faded out with a narrow leaf. Alpha and
        // scales must therefore be reset before it is shown.
        whole.Alpha = 1;
        Gate.SetActive(true);
        Gate.WorldPosition = door;
        Gate.SetScale(0.16f);
        GateLeaf.Node.Scale = Vector2.One;
        GateGlimpse.Node.SetScale(1);
        Door?.SetScale(0);
        Dim(0.75f);
        _ = Gate.Move(middle, 0.55f).With(Ease.InOutSine);
        await Gate.ScaleTo(1, 0.55f).With(Ease.OutBack).Wait(Life);
        await Async.Delay(0.25f, Life);
        SoundRaiser.Raise(SoundController.Sounds.GrassOpen);
        // Narrowing the leaf to 8% of its width while its height stays the same looks like a door
        // swinging open.
        await Tween.Value(1, 0.08f, 0.6f, x => GateLeaf.Node.Scale = new(x, 1), GateLeaf.Node).With(Ease.InOutSine).Wait(Life);
        await Async.Delay(0.4f, Life);
        await Gate.ScaleTo(3.4f, 0.55f).With(Ease.InCubic).Wait(Life);
        // Nothing is left to see of the old room.
        EnterRoom();
        // The dark goes at once, behind the enlarged gate, so that the gate fades straight into
        // the bright new room.
        ScreenFade.Alpha = 0;
        await whole.Fade(0, 0.25f).Wait(Life);
    }

    private void Dim(float alpha)
    {
        // Starts from clear only if the fade was hidden. When the door scene deepens 0.45 to 0.75,
        // it goes on from the present value without a flash.
        if (!ScreenFade.Node.Active)
            ScreenFade.Alpha = 0;
        ScreenFade.Node.SetActive(true);
        ScreenFade.Fade(alpha, 0.3f);
    }

    private void Strike(Vector2 at)
    {
        SoundRaiser.Raise(SoundController.Sounds.MiniBoardProgression_1);
        Effects.Play("HitBurst", at, EffectParent);
    }
}
