namespace VevazAzovaz.RecurringEvents;

/// <summary>Short cuts through the doll's house.</summary>
internal static class MiniBoardProgressionCheats
{
    private static MiniBoardProgressionHandler House =>
        Live.Features?.GetHandlerWithoutCheck<MiniBoardProgressionHandler>(FeatureIDs.MiniBoardProgression) is { IsInitialized: true } house
            ? house
            : throw new CheatRefusedException("The doll's house is closed");

    private static MiniBoardProgressionController Room =>
        PopupManager.GetActivePopup<MiniBoardProgressionMainPopup>()?.MiniBoard ?? throw new CheatRefusedException("No room is open");

    [Cheat("Lays an item into the doll's house's bubble; with a booster it is a present")]
    public static void AddDollItem(int itemSet = 5000, int itemLevel = 1, int count = 1, int booster = 0)
    {
        var (house, kind, present) = (House, Check(new(itemSet, itemLevel), booster), PresentOf(booster));
        house.MiniBoardEntity.AddToActiveRewards(kind, count, present);
        EventBusRaiser.SaveBoard();
        house.TellOfRewards();
    }

    [Cheat("Lays an item onto a free cell of the doll's room that is open; with a booster it is a present")]
    public static void SpawnDollItem(int itemSet = 5000, int itemLevel = 1, int count = 1, int booster = 0)
    {
        var (room, kind) = (Room, Check(new(itemSet, itemLevel), booster));
        for (var i = 0; i < count; i++)
            if (!room.SpawnAtRandomPosition(new(kind, default, PresentOf(booster)), room.Node))
                throw new CheatRefusedException("The room is full");
    }

    [Cheat("Takes everything out of the doll's house's bubble")]
    public static void ClearDollBubble()
    {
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
        house.MiniBoardProgressionExtraEntity.ChangeBoardIndex(number - 1);
        house.MiniBoardProgressionExtraEntity.IsLastBoardCompleted = false;
        house.MiniBoardProgressionExtraEntity.MaxLevelItemSeen = number > 1 ? house.GetTargetItemLevel(number - 2) : 0;
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Shows the congratulation for the last piece of furniture")]
    public static void CongratulateDollHouse() => PopupManager.ShowMiniBoardCongrats(House, default).Forget();

    private static ItemInfo Check(ItemInfo kind, int booster)
    {
        var data = House.MiniBoardData;
        if (booster > 0)
            return data.FindFirst<BoardItemRewardHolder>().ToItemInfo();
        return data.GetBoardItemDataFallback(kind.SetID, kind.Level, true) is null or BoardItemStaticInteractable or BoardItemRewardHolder
            ? throw new CheatRefusedException($"{kind} cannot lie in the doll's house by itself")
            : kind;
    }

    private static GameMainReward? PresentOf(int booster) =>
        booster < 1 ? null : new() { Boosters = [new() { Id = booster, Quantity = 1 }] };
}
