/*
 * Drives the doll's house event for tests through taps, drags and keys, and exposes its saved and
 * shown state. OpenHouse comes first, because Room, PlaceItems, MergeItems and TapBubble go
 * through the open popup and throw without it. The saved state is read from the event handler
 * instead, so it can be compared with what the room shows. Cells are given as x and y and are
 * turned into screen positions just before a drag.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.MiniBoardTests;

/// <summary>A game in the first hours of the doll's house, an event with a small merge board for each of its rooms.</summary>
public sealed class DollsHouseGame(bool lessons = false)
    : EnergyEventGame("MiniBoardProgression", FeatureIDs.MiniBoardProgression, (int)TutorialStepId.DollHouse, SecondsUntilEvent, lessons)
{
    private const double SecondsUntilEvent = 1_980_400;

    public MiniBoardProgressionHandler House =>
        Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<MiniBoardProgressionHandler>(FeatureIDs.MiniBoardProgression)!;

    public MiniBoardProgressionExtraEntity SavedHouse => House.MiniBoardProgressionExtraEntity;

    public MiniBoardProgressionMainPopup? Popup => PopupManager.FindTopLayerPopup<MiniBoardProgressionMainPopup>();

    /// <summary>
    /// Throws while the house is not the popup that Popup finds, for example behind the popup
    /// between two rooms.
    /// </summary>
    public MiniBoardProgressionController Room => Popup!.MiniBoard;

    public int RoomNumber => House.BoardIndex + 1;

    public IEnumerable<string> WaitingItemCodes => SavedHouse.ActiveRewards.Select(reward => $"{reward.ToItemInfo()}");

    /// <summary>
    /// OfType skips null, so empty cells are left out.
    /// </summary>
    public IEnumerable<MiniBoardItemEntity> SavedItems =>
        SavedHouse.MiniBoardAreaEntity.Positions.Select(cell => cell.Item).OfType<MiniBoardItemEntity>();

    /// <summary>The value of all furniture, counted in pieces of level 1. Merging does not change it.</summary>
    public int FurnitureValue =>
        SavedHouse
            .ActiveRewards.Select(reward => reward.ToItemInfo())
            .Concat(SavedItems.Select(item => item.ToItemInfo()))
            .Sum(GetFurnitureValue);

    /// <summary>Goes home from any screen and opens the house.</summary>
    public DollsHouseGame OpenHouse()
    {
        GoHome();
        if (PopupState == EventState.StartTime)
        {
            JoinEvent();
            return this;
        }
        // A tap on the icon is needed only if the house is not open yet.
        if (Popup == null)
            Tap("RecurringEventHomeIcon/Button");
        RunUntil(() => Popup != null && AcceptsInput);
        RunFor(0.5f);
        return this;
    }

    public DollsHouseGame CrashAndReopenHouse()
    {
        this.CrashAndRestart();
        return OpenHouse();
    }

    /// <summary>Replaces all items in the room except its door.</summary>
    public void PlaceItems(params (string Item, int X, int Y)[] items)
    {
        Room.RemoveItemsExceptFixtures();
        // The items are written into the save, so the room shows them only after BuildRoom.
        foreach (var (item, x, y) in items)
            Room.GetPosition(new(x, y))!.SavedPosition.Item = new(ItemKeyParser.ParseItemInfo(item), new(x, y));
        Room.BuildRoom();
        RunFor(0.5f);
    }

    public Vector2 GetCellPosition(int x, int y) => Camera.WorldToScreen(Room.GetPosition(new(x, y))!.Cell.Node.WorldPosition);

    public void MergeItems(int x1, int y1, int x2, int y2) => Drag(GetCellPosition(x1, y1), GetCellPosition(x2, y2));

    public void TapBubble() => this.TapOn(Popup!.RewardBubble.BubbleNode);

    public void AddToBubble(string item)
    {
        House.AddPurchasedItem(ParseItem(item).SetID, ParseItem(item).Level, "test");
        User.SaveBoard();
    }

    /// <summary>Waits until the current room is finished, and opens the next one.</summary>
    public void OpenNextRoom(int room)
    {
        RunUntil(() => PopupName == nameof(MiniBoardProgressionNextRoomPopup) && AcceptsInput);
        RunFor(0.5f);
        // Escape must not close this popup, because the next tap needs its button.
        PressKey(Key.Escape);
        RunFor(0.5f);
        Tap("MiniBoardProgressionNextRoomPopup/ContinueButton");
        RunUntil(() => Popup != null && AcceptsInput && !Room.AreMovesBlocked);
        RunFor(1);
        Assert.Equal(room, RoomNumber);
        // A grid that is left over from the previous room fails here if its size differs from the
        // new layout.
        Assert.Equal(House.InitialLayout.RowCount * House.InitialLayout.ColumnCount, Room.Positions.Count);
    }

    private static ItemInfo ParseItem(string item) => ItemKeyParser.ParseItemInfo(item);

    /// <summary>
    /// Two equal pieces merge into one of the next level, so a level is worth twice the one below:
    /// level 3 counts as 1 &lt;&lt; 2 = 4 pieces. Items of other sets count as 0.
    /// </summary>
    private int GetFurnitureValue(ItemInfo kind) => kind.SetID == House.ExtraConfig.MainItemSetID ? 1 << (kind.Level - 1) : 0;
}
