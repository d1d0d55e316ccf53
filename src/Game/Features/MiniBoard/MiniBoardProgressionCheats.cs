/*
 * Cheats that change the doll's house event for testing: its reward bubble, its open room, the
 * room number and the furniture progress. Commands reach the event through two properties that
 * refuse the cheat when the event is not active or its popup is closed. Both commands that add
 * items check their input and then share AddItemsToRoomOrRewardBubble, which picks the target.
 * Commands that edit SavedProgress directly request a save afterwards, and those that change the
 * bubble also notify the icon.
 */
namespace RibbonRoom;

internal static class MiniBoardProgressionCheats
{
    private static MiniBoardProgressionHandler ProgressionHandler =>
        CurrentGame.Features?.GetHandler<MiniBoardProgressionHandler>()
        ?? throw new CheatRefusedException("The doll's house is not active now");

    /// <summary>
    /// Cheats that use this need the event's popup to be open, whereas the saved progress can be
    /// changed without it.
    /// </summary>
    private static MiniBoardProgressionController MiniBoardController =>
        PopupManager.FindActivePopup<MiniBoardProgressionMainPopup>()?.MiniBoard ?? throw new CheatRefusedException("No room is open");

    [Cheat("Adds an item to the bubble of the doll's house, or to the open room")]
    public static void AddDollItem(int itemSet = 5000, int itemLevel = 1, int count = 1, bool isInRoom = false)
    {
        var kind = new ItemInfo(itemSet, itemLevel);
        // An unknown item gives null and is refused here too. A reward display item needs a
        // present, which this cheat doesn't pass; AddDollPresent does.
        if (ProgressionHandler.MiniBoardData.GetItemData(kind) is null or ImmovableBoardItem or RewardDisplayBoardItem)
            throw new CheatRefusedException($"{kind} cannot be added: use an ordinary item of the doll's house");
        AddItemsToRoomOrRewardBubble(kind, present: null, count, isInRoom);
    }

    [Cheat("Adds a gift with a booster, or with an item of the main board, to the doll's house")]
    public static void AddDollPresent(int booster = 0, int itemSet = 11, int itemLevel = 1, int count = 1, bool isInRoom = false)
    {
        // A booster ID below 1 means that the present holds an item of the main board, so only
        // then must that item exist. With a booster, itemSet and itemLevel are ignored.
        if (booster < 1 && CurrentGame.MainBoardData.GetItemData(itemSet, itemLevel, skipWarning: true) == null)
            throw new CheatRefusedException($"There is no {itemSet}_{itemLevel}");
        CombinedReward present =
            booster < 1
                ? new() { Items = [new() { SetIDLevel = $"{itemSet}_{itemLevel}", Quantity = 1 }] }
                : new() { Boosters = [new() { Id = booster, Quantity = 1 }] };
        // The present travels inside the board's reward display item, since the board itself holds
        // items and not rewards.
        AddItemsToRoomOrRewardBubble(
            ProgressionHandler.MiniBoardData.GetItemData<RewardDisplayBoardItem>().ToItemInfo(),
            present,
            count,
            isInRoom
        );
    }

    [Cheat("Empties the bubble of the doll's house")]
    public static void ClearDollBubble()
    {
        ProgressionHandler.SavedProgress.ActiveRewards.Clear();
        EventRaiser.RequestPlayerDataSave();
        ProgressionHandler.NotifyRewardBubbleItemsChanged();
    }

    [Cheat("Removes everything except the door from the open room of the doll's house")]
    public static void ClearDollRoom() => MiniBoardController.RemoveAllExceptFixedItems();

    [Cheat("Opens another room of the doll's house", NeedsRestart = true)]
    public static void SetDollRoom(int number = 1)
    {
        var house = ProgressionHandler;
        if (number < 1 || number > house.RoomCount)
            throw new CheatRefusedException($"There are rooms 1 to {house.RoomCount}");
        // The cheat counts rooms from 1, the save from 0.
        house.SavedProgress.SwitchToRoom(number - 1);
        house.SavedProgress.IsLastBoardCompleted = false;
        // Furniture progress is set as if the previous room had just been finished: room 3 takes
        // the goal level of index 1, which is room 2. Room 1 has no previous room and starts at 0.
        house.SavedProgress.MaxLevelItemSeen = number > 1 ? house.GetGoalFurnitureLevel(number - 2) : 0;
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Shows the popup for the last piece of furniture")]
    public static void CongratulateDollHouse()
    {
        // Getting the handler first refuses the cheat before any popup opens.
        var handler = ProgressionHandler;
        PopupManager.Open<MiniBoardProgressionCompletedPopup>(popup => popup.Initialize(handler), isAutomatic: true);
    }

    /// <summary>
    /// A shelf that is already on screen keeps its pictures until ShowFurnitureAndProgress reads
    /// the save again.
    /// </summary>
    [Cheat("Removes all furniture from the shelf of the doll's house")]
    public static void ForgetDollFurniture()
    {
        var savedBoard = ProgressionHandler.SavedProgress;
        savedBoard.IsLastBoardCompleted = false;
        savedBoard.MaxLevelItemSeen = 0;
        EventRaiser.RequestPlayerDataSave();
    }

    private static void AddItemsToRoomOrRewardBubble(ItemInfo itemInfo, CombinedReward? present, int count, bool isInRoom)
    {
        if (isInRoom)
        {
            AddItemsToRoom(itemInfo, present, count);
            return;
        }
        ProgressionHandler.SavedProgress.AddItemsToRewardBubble(itemInfo, count, present);
        EventRaiser.RequestPlayerDataSave();
        ProgressionHandler.NotifyRewardBubbleItemsChanged();
    }

    private static void AddItemsToRoom(ItemInfo itemInfo, CombinedReward? present, int count)
    {
        var room = MiniBoardController;
        // The room can refuse an item that exists, so this comes before the loop and nothing is
        // placed in that case.
        if (!room.CanItemBeAddedByCheat(itemInfo))
            throw new CheatRefusedException($"The level of {itemInfo} is too high for this room");
        for (var i = 0; i < count; i++)
        {
            // Checked before each item, because every placement can use up space. Items placed
            // before the refusal stay in the room.
            if (room.AreItemMovesBlocked || room.Grid.IsFull)
                throw new CheatRefusedException("The room is full");
            room.PlaceItemFromRewardBubble(new(itemInfo, present), room.Node);
        }
    }
}
