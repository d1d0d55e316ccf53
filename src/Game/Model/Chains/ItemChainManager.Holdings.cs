/*
 * Keeps a flat index of the items on the board, in the inventory and among the won items, so that
 * the points of a set can be queried without walking those places. InitializeSpawnerQuery fills
 * it, and afterwards each change must be reported through AddToQueryList, RemoveQuery or
 * RemoveWhere. An entry is found by its place and its index there, so these must stay in step with
 * the real lists. Set IDs go through GetSetIDFromArchivedID both when stored and when queried, so
 * both sides compare in the same form.
 */
namespace RibbonRoom;

public partial class ItemChainManager
{
    // The places where the player holds items.
    public const int OnBoard = 0;
    public const int InInventory = 1;
    public const int InWonItems = 2;

    /// <summary>Keeps count of what the player holds of each set, wherever it lies.</summary>
    public class SpawnerPointsQueryHandler
    {
        private readonly List<SpawnerPointsQuery> _held = [];
        private bool _queryInitialized;
        private bool _locked;

        /// <summary>
        /// The lock holds back AddToQueryList only; a refill or a removal still takes effect.
        /// </summary>
        public void SetQueryLock(bool locked) => _locked = locked;

        public void InitializeSpawnerQuery(
            List<BoardPositionEntity> positions,
            List<ItemEntity> inventoryItems,
            List<RewardEntity> activeRewards
        )
        {
            _held.Clear();
            // Empty cells get no entry but still count, so an entry's index is that of its cell.
            foreach (var (index, position) in positions.Index())
                if (position.Item is { } item)
                    Add(item.SetID, OnBoard, index, item.Level);
            foreach (var (index, item) in inventoryItems.Index())
                Add(item.SetID, InInventory, index, item.Level);
            foreach (var (index, reward) in activeRewards.Index())
                Add(reward.SetID, InWonItems, index, reward.Level);
            _queryInitialized = true;
        }

        /// <summary>
        /// Does nothing until InitializeSpawnerQuery has run, as that call reads the complete lists
        /// anyway.
        /// </summary>
        public void AddToQueryList(int setID, int location, int index, int level)
        {
            if (_locked || !_queryInitialized || Live.IsEventScreen)
                return;
            // A cell holds one item, so the new entry replaces the old one instead of being
            // counted beside it.
            if (location == OnBoard)
                RemoveQuery(location, index);
            // Must come before Add, or the new entry would be moved too. Inserting at 2 turns the
            // old indexes 2 and 3 into 3 and 4.
            Shift(location, index, 1);
            Add(setID, location, index, level);
        }

        /// <summary>Takes things out of a place where the player holds them.</summary>
        /// <returns>How many.</returns>
        public int RemoveWhere<T>(List<T> held, Predicate<T> leaves, int place)
        {
            int before = held.Count;
            // Going backwards, a removal shifts only items that were already checked, so i means
            // the same item in both lists.
            for (int i = before - 1; i >= 0; i--)
            {
                if (!leaves(held[i]))
                    continue;
                RemoveQuery(place, i);
                held.RemoveAt(i);
            }
            return before - held.Count;
        }

        public void RemoveQuery(int location, int oldIndex)
        {
            // On an event's screen the indexes are those of the event's own board and lists.
            if (Live.IsEventScreen)
                return;
            _held.RemoveAll(entry => entry.Location == location && entry.Index == oldIndex);
            // After index 2 is removed from a list, the entries at 3 and 4 become 2 and 3.
            Shift(location, oldIndex + 1, -1);
        }

        public int GetTotalPointsForSetIDQuery(int anySetID) => PointsHeld(anySetID).Sum();

        public int GetMaxPointsForSetIDQuery(int anySetID, out int counter)
        {
            // With points 4, 4 and 1 the result is 4 and the counter 2; if the player holds none,
            // both are 0.
            int max = PointsHeld(anySetID).DefaultIfEmpty().Max();
            counter = PointsHeld(anySetID).Count(points => points == max);
            return max;
        }

        private IEnumerable<int> PointsHeld(int anySetID) =>
            _held.Where(entry => entry.SetID == GetSetIDFromArchivedID(anySetID)).Select(entry => entry.Points);

        /// <summary>
        /// Points are fixed here, so an item that changes its level needs a new entry.
        /// </summary>
        private void Add(int setID, int location, int index, int level) =>
            _held.Add(new(GetSetIDFromArchivedID(setID), location, PointsOf(level)) { Index = index });

        /// <summary>Lists close and open gaps; cells stay where they are.</summary>
        private void Shift(int location, int from, int by)
        {
            if (location == OnBoard)
                return;
            foreach (var entry in _held)
                if (entry.Location == location && entry.Index >= from)
                    entry.Index += by;
        }
    }

    private record SpawnerPointsQuery(int SetID, int Location, int Points)
    {
        /// <summary>
        /// Settable because Shift renumbers entries in place.
        /// </summary>
        public int Index { get; set; }
    }
}
