/*
 * Adds actions and queries to HeadlessGame that tests use to play without knowing the layout of
 * the board. The central one is MergeTwoItems, which looks for a pair, taps a spawner until there
 * is one, and drags one item onto the other through simulated input.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

internal static class HeadlessGamePlayExtensions
{
    /// <summary>
    /// Parsed anew from the store at each access, so it shows what was last stored and not the live
    /// save.
    /// </summary>
    public static JObject SavedPlayerJson => JObject.Parse(JsonUtils.Decompress(KeyValueStore.GetString("enc_BoardController")));

    extension(HeadlessGame game)
    {
        // Lists the cells in the order of the grid with a dot for an empty one, so two boards are
        // equal only if each item is in the same cell.
        public string ItemsOnBoardAsText => string.Join(' ', game.Board.Grid.Positions.Select(cell => cell.Item?.Entity.ToString() ?? "."));

        // The condition never holds, so it cannot end the closing early.
        public void CloseAllPopups() => game.ClosePopupsUntil(() => false);

        public void GoHomeAndCloseAllPopups() => game.GoHomeAndClosePopupsUntil(() => false);

        // Both conditions are needed, as the loading screen can still be active when input is
        // accepted.
        public void RunUntilIdle() => game.RunUntil(() => game.AcceptsInput && !game.GameRoot.IsLoadingScreenActive());

        public void CrashAndRestart()
        {
            game.SimulateCrash();
            game.Start();
        }

        /// <summary>Starts a trade of old items for a reward.</summary>
        public void StartItemChainTrade(int hours) =>
            game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems = [
                new(DateUtils.GetCurrentUnixSeconds() + hours * 3600, new ItemChainVersionId(1, 0)) { Activated = true },
            ];

        /// <summary>Returns 0 if there is no trade.</summary>
        public double GetHoursLeftForItemChainTrade() =>
            game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems.Sum(trade =>
                (trade.EndTimeSeconds - DateUtils.GetCurrentUnixMilliseconds() / 1000.0) / 3600
            );

        /// <summary>If no two items can be merged, taps a spawner, and removes an item if the board is full.</summary>
        public void MergeTwoItems()
        {
            const int RibbonSet = 10;
            // Each try without a pair taps a spawner once, so the limit ends the search on a board
            // that never yields one.
            for (var tries = 0; tries < 50; tries++)
            {
                // Sorting puts items without jelly first, because false comes before true. The
                // pattern then needs at least two equal items, the first without jelly: a plain
                // one and one in jelly will do, two in jelly will not. The first is dragged onto
                // the second.
                var pair = game
                    .Board.Items.Where(item =>
                        !item.Entity.IsInBubbleOrBox() && !game.Board.IsMaxLevel(item) && item.Entity.SetID != RibbonSet
                    )
                    .Where(item => !item.GetCell().CellEntity.IsLocked)
                    .GroupBy(item => item.Entity.ToString(), (_, same) => same.OrderBy(item => item.Entity.IsJelly).ToList())
                    .FirstOrDefault(same => same is [{ Entity.IsJelly: false }, _, ..]);
                if (pair == null)
                {
                    game.TapSpawner();
                    continue;
                }
                // Recording starts before the drag, so the event cannot be missed. Waiting for it
                // makes sure that the drag has really led to a merge.
                var merges = new RecordedBusEvents<BoardEvents.ItemsAboutToMerge>();
                // Positions are read only after all items have come to rest, or the drag could
                // miss them.
                game.RunUntil(() => !game.Board.Grid.IsAnyItemMoving());
                game.Drag(game.GetItemScreenPosition(pair[0]), game.GetItemScreenPosition(pair[1]), 0.1f);
                game.RunUntil(() => merges.Count > 0, 2);
                merges.StopRecording();
                return;
            }
            throw new HeadlessGameException("Nothing to merge: " + game.ItemsOnBoardAsText);
        }

        private Vector2 GetItemScreenPosition(ItemController item) =>
            game.GetCellScreenPosition(item.Entity.BoardIndex.x, item.Entity.BoardIndex.y);

        private void TapSpawner()
        {
            var spawner = game.Board.SpawnerControl.Spawners.First(item => item.Entity.IsMovable());
            // Energy and capacity are refilled before each tap, so that neither runs out however
            // many taps are needed.
            game.User.Energy = 50;
            spawner.Entity.CurrentCapacity = 50;
            // Chosen so that the spawner itself is not removed. On a full board, a new item would
            // have no free cell.
            var spare = game.Board.Items.FirstOrDefault(item => item != spawner && item.Entity.IsMovable());
            if (game.Board.Grid.IsFull())
                game.Board.Placer.RemoveItem(spare!);
            game.Tap(game.GetItemScreenPosition(spawner));
            game.RunFor(0.5f);
        }
    }
}
