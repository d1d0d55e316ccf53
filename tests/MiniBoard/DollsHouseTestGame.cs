/*
 * Drives the doll's house event for tests: it opens the popup, fills a room, drags items together
 * and goes on to the next room. The handler, the saved progress and the popup are looked up at
 * each access, so a test keeps no stale object after a simulated crash. Call OpenHouse before
 * using anything that goes through RoomController, because the room's grid is reached through the
 * popup.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.MiniBoardTests;

/// <summary>The doll's house is an event with a merge board for each room.</summary>
public sealed class DollsHouseTestGame(bool hasTutorials = false)
    : EventPopupTestGame(
        "MiniBoardProgression",
        FeatureIDs.MiniBoardProgression,
        (int)TutorialStepId.DollHouse,
        SecondsUntilEventStarts,
        hasTutorials
    )
{
    private const double SecondsUntilEventStarts = 1_980_400;

    public MiniBoardProgressionHandler HouseHandler =>
        GameRoot.FeatureManager.FindRecurringEvent<MiniBoardProgressionHandler>(FeatureIDs.MiniBoardProgression)!;

    public MiniBoardProgressionExtraEntity HouseSave => HouseHandler.SavedProgress;

    public MiniBoardProgressionMainPopup? HousePopup => PopupManager.FindPopupInTopLayer<MiniBoardProgressionMainPopup>();

    public MiniBoardProgressionController RoomController => HousePopup!.MiniBoard;

    public int RoomNumber => HouseHandler.RoomIndex + 1;

    public IEnumerable<string> ItemCodesInRewardBubble => HouseSave.ActiveRewards.Select(reward => $"{reward.ToItemInfo()}");

    /// <summary>
    /// OfType skips cells without an item, because null never passes its type test.
    /// </summary>
    public IEnumerable<MiniBoardItemEntity> SavedRoomItems =>
        HouseSave.MiniBoardAreaEntity.Positions.Select(cell => cell.Item).OfType<MiniBoardItemEntity>();

    /// <summary>Merging does not change this value.</summary>
    public int FurnitureValueInLevel1Pieces =>
        HouseSave
            .ActiveRewards.Select(reward => reward.ToItemInfo())
            .Concat(SavedRoomItems.Select(item => item.ToItemInfo()))
            .Sum(GetValueInLevel1Pieces);

    public DollsHouseTestGame OpenHouse()
    {
        GoHome();
        // In the start state the method leaves everything to JoinEvent and returns without waiting
        // for the popup itself.
        if (ShownEventState == RecurringEventState.StartTime)
        {
            JoinEvent();
            return this;
        }
        if (HousePopup == null)
            Tap("RecurringEventHomeIcon/Button");
        RunUntil(() => HousePopup != null && AcceptsInput);
        RunFor(0.5f);
        return this;
    }

    public DollsHouseTestGame SimulateCrashAndReopenHouse()
    {
        this.SaveThenCrashAndWaitForTaskStrip();
        return OpenHouse();
    }

    /// <summary>Replaces all items in the room except its door.</summary>
    public void PlaceItems(params (string Item, int X, int Y)[] items)
    {
        RoomController.RemoveAllExceptFixedItems();
        foreach (var (item, x, y) in items)
            RoomController.Grid.GetPosition(new(x, y))!.SavedPosition.Item = new(ItemKeyConverter.ParseItemInfo(item), new(x, y));
        // The loop writes only to the saved cells, so the room has to be shown from them again
        // before a test can drag an item.
        RoomController.ShowSavedRoom();
        RunFor(0.5f);
    }

    public Vector2 GetScreenPositionOfCell(int x, int y) =>
        Camera.WorldToScreen(RoomController.Grid.GetPosition(new(x, y))!.Cell.Node.WorldPosition);

    public void MergeItems(int x1, int y1, int x2, int y2) => Drag(GetScreenPositionOfCell(x1, y1), GetScreenPositionOfCell(x2, y2));

    public void TapRewardBubble() => this.TapNode(HousePopup!.RewardBubble.BubbleNode);

    public void AddItemToRewardBubble(string itemCode)
    {
        HouseHandler.SavePurchasedItem(ParseItemCode(itemCode).SetID, ParseItemCode(itemCode).Level, "test");
        User.SavePlayerData();
    }

    public void OpenNextRoom(int expectedRoomNumber)
    {
        RunUntil(() => PopupName == nameof(MiniBoardProgressionNextRoomPopup) && AcceptsInput);
        RunFor(0.5f);
        // Escape must leave this popup open, because the button tapped next belongs to it.
        PressKey(Key.Escape);
        RunFor(0.5f);
        Tap("MiniBoardProgressionNextRoomPopup/ContinueButton");
        // Waits for the item moves as well, so that the caller can drag at once in the new room.
        RunUntil(() => HousePopup != null && AcceptsInput && !RoomController.AreItemMovesBlocked);
        RunFor(1);
        Assert.Equal(expectedRoomNumber, RoomNumber);
        Assert.Equal(HouseHandler.InitialLayout.RowCount * HouseHandler.InitialLayout.ColumnCount, RoomController.Grid.Positions.Count);
    }

    private static ItemInfo ParseItemCode(string item) => ItemKeyConverter.ParseItemInfo(item);

    /// <summary>
    /// The value doubles with each level, as two equal items merge into one of the next: two of
    /// level 3 are 4 + 4 = 8, the same as 1 &lt;&lt; 3 for one of level 4. Items of other sets
    /// count as 0. Levels must start at 1 for the shift to work.
    /// </summary>
    private int GetValueInLevel1Pieces(ItemInfo item) =>
        item.SetID == HouseHandler.RoomsAndItemsConfig.MainItemSetID ? 1 << (item.Level - 1) : 0;
}
