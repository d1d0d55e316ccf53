/*
 * Gives testers commands that change the saved state of the doll's house or the room on screen.
 * Each command reaches its target through House or Room, which refuse with a CheatRefusedException
 * when the feature is not initialized or no room popup is active. The two commands that add items
 * check their arguments and then share Add. Commands that edit the record directly save the board
 * afterwards.
 */
namespace RibbonRoom;

/// <summary>Short cuts through the doll's house.</summary>
internal static class MiniBoardProgressionCheats
{
    /// <summary>
    /// Looked up anew at each use, so that no handler is kept after the game has replaced it.
    /// </summary>
    private static MiniBoardProgressionHandler House =>
        CurrentGame.Features?.GetHandlerWithoutCheck<MiniBoardProgressionHandler>(FeatureIDs.MiniBoardProgression) is { IsInitialized: true } house
            ? house
            : throw new CheatRefusedException("The doll's house is closed");

    private static MiniBoardProgressionController Room =>
        PopupManager.GetActivePopup<MiniBoardProgressionMainPopup>()?.MiniBoard ?? throw new CheatRefusedException("No room is open");

    [Cheat("Lays an item into the doll's house's bubble, or into the room that is open")]
    public static void AddDollItem(int itemSet = 5000, int itemLevel = 1, int count = 1, bool isInRoom = false)
    {
        var kind = new ItemInfo(itemSet, itemLevel);
        // Unknown kinds, fixed items such as the door, and present boxes are refused. A box needs
        // contents, which AddDollPresent supplies.
        if (House.MiniBoardData.GetBoardItemData(kind) is null or BoardItemStaticInteractable or BoardItemRewardHolder)
            throw new CheatRefusedException($"{kind} cannot lie in the doll's house by itself");
        Add(kind, present: null, count, isInRoom);
    }

    [Cheat("A present with a booster, or else with an item of the main board")]
    public static void AddDollPresent(int booster = 0, int itemSet = 11, int itemLevel = 1, int count = 1, bool isInRoom = false)
    {
        // The item is checked when no booster is asked for; from booster 1 upwards, itemSet and
        // itemLevel are ignored.
        if (booster < 1 && CurrentGame.MainBoard.GetExactItemData(itemSet, itemLevel, skipWarning: true) == null)
            throw new CheatRefusedException($"There is no {itemSet}_{itemLevel}");
        GameMainReward present =
            booster < 1
                ? new() { Items = [new() { SetIDLevel = $"{itemSet}_{itemLevel}", Quantity = 1 }] }
                : new() { Boosters = [new() { Id = booster, Quantity = 1 }] };
        // The box is an ordinary reward holder item, and the present travels beside it as its
        // contents.
        Add(House.MiniBoardData.GetBoardItemData<BoardItemRewardHolder>().ToItemInfo(), present, count, isInRoom);
    }

    [Cheat("Takes everything out of the doll's house's bubble")]
    public static void ClearDollBubble()
    {
        // The list is emptied and saved before listeners are told, so that they read the new
        // state.
        House.MiniBoardEntity.ActiveRewards.Clear();
        EventBusRaiser.SaveBoard();
        House.TellOfRewards();
    }

    [Cheat("Takes everything but the door out of the doll's room that is open")]
    public static void ClearDollRoom() => Room.Clear();

    [Cheat("Opens another room of the doll's house", NeedsRestart = true)]
    public static void SetDollRoom(int number = 1)
    {
        var house = House;
        if (number < 1 || number > house.TotalBoardCount)
            throw new CheatRefusedException($"There are rooms 1 to {house.TotalBoardCount}");
        // The number counts from 1, the record from 0: room 3 is stored as index 2.
        house.MiniBoardProgressionExtraEntity.ChangeBoardIndex(number - 1);
        house.MiniBoardProgressionExtraEntity.IsLastBoardCompleted = false;
        // The shelf is set as if the previous room had just been finished: room 3 takes the goal
        // level of index 1, and room 1 starts with nothing seen.
        house.MiniBoardProgressionExtraEntity.MaxLevelItemSeen = number > 1 ? house.GetTargetItemLevel(number - 2) : 0;
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Opens the popup without touching the record. The default token never cancels, so the wait
    /// ends when the popup closes.
    /// </summary>
    [Cheat("Shows the congratulation for the last piece of furniture")]
    public static void CongratulateDollHouse() => MiniBoardProgressionBoardCongratsPopup.Show(House, life: default).Forget();

    [Cheat("Empties the doll's house's shelf")]
    public static void ForgetDollFurniture()
    {
        // The board index is left alone, so the player stays in the same room.
        var record = House.MiniBoardProgressionExtraEntity;
        (record.IsLastBoardCompleted, record.MaxLevelItemSeen) = (false, 0);
        EventBusRaiser.SaveBoard();
    }

    private static void Add(ItemInfo kind, GameMainReward? present, int count, bool isInRoom)
    {
        if (isInRoom)
        {
            // Items above what the open room allows are refused before the first one is placed.
            if (!Room.CanSpawnItemByCheat(kind))
                throw new CheatRefusedException($"{kind} is finer than this room may hold");
            // Room is looked up once for the whole loop. If space runs out, the items already
            // placed stay: with 3 free cells and a count of 5, three are laid down before the
            // refusal.
            for (var (i, room) = (0, Room); i < count; i++)
                if (!room.SpawnAtRandomPosition(new(kind, boardIndex: default, present), room.Node))
                    throw new CheatRefusedException("The room is full");
            return;
        }
        House.MiniBoardEntity.AddToActiveRewards(kind, count, present);
        EventBusRaiser.SaveBoard();
        House.TellOfRewards();
    }
}
