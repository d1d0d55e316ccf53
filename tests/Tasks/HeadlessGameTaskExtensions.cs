/*
 * Gives task tests their common steps on a headless game: starting at a level with a cleared
 * board, supplying a customer's items, tapping the done button and waiting until the strip rests.
 * CompleteTask runs the last three in this order. The waiting loops have a limited number of
 * rounds, so a stuck game fails the test with a message instead of hanging it. The strip is read
 * from CurrentGame, so the game must have been started before cards are used.
 */
using static Tests.ItemCodes;

namespace Tests.TasksTests;

internal static class HeadlessGameTaskExtensions
{
    private static bool IsDoneButtonVisible(TaskCardController card) =>
        Camera.CurrentVisibleArea.Contains(card.DoneButton.Node.WorldPosition);

    extension(HeadlessGame game)
    {
        public SavedTasksEntity SavedTasks => game.Board.SavedBoard.Tasks;

        public TaskStripController TaskStrip => CurrentGame.TaskStrip!;

        public List<TaskCardController> TaskCards => game.TaskStrip.Row.TaskCards;

        public TaskCardController? FindTaskCard(BoardTaskType type) => game.TaskCards.Find(card => card.BoardTaskType == type);

        public void TapNode(Node node) => game.Tap(Camera.WorldToScreen(node.WorldRect.Center));

        /// <summary>Only spawners are on the board, and all introductions are completed.</summary>
        public HeadlessGame StartAtBeginningOfLevel(int playerLevel)
        {
            // The save is edited in a running game, stored and loaded again by the restart, so
            // that board and strip are built from the edited state.
            game.Start();
            var user = game.User;
            (user.Level, user.LevelXP, user.TotalXP) = (
                playerLevel,
                0,
                game.Board.Session.LevelTable.GetTotalXPAtLevelStartAndEnd(playerLevel)[0]
            );
            // With no active tasks left, the restarted game has to choose new ones. It continues
            // after the designed task whose XP is closest to the player's, or at the very
            // beginning for level 1.
            game.SavedTasks.ActiveTasks.Clear();
            game.SavedTasks.CompletedMaxTaskNoInRow =
                playerLevel == 1 ? 0 : game.Board.Session.DesignedTasks.FindTaskClosestToTotalXp(user.TotalXP).TaskNo;
            // Items in locked cells and makeup bags stay. The positions are copied to a list
            // first, because removing items changes what the query looks at.
            game.Board.PlayerSave.Positions.Where(position => !position.Cell.IsLocked && position.Item?.SetID != MakeupBagSetId)
                .ToList()
                .ForEach(position => position.RemoveItemAndItemUnderCloud());
            game.Board.SavePlayerData();
            game.Restart();
            game.WaitForIdleTaskStrip();
            return game;
        }

        public void SaveThenCrashAndWaitForTaskStrip()
        {
            game.SaveThenCrashAndRestart();
            game.WaitForIdleTaskStrip();
        }

        /// <summary>Also scrolls to the task's card.</summary>
        public void PutTaskItemsOnBoard(TaskCardController card)
        {
            // The missing items are looked up again after each throw, and the loop ends when the
            // list is empty. The check for a full board stops it if no item can be added.
            while (card.CustomerTask.FindMissingItems(game.Board.PlayerSave) is [var missing, ..])
            {
                Assert.False(game.Board.Grid.IsFull());
                var entity = ItemEntityFactory.Create(missing, ItemOriginHistoryEntity.CreateEmpty());
                BoardCheats.ThrowItemToFreeCell(entity);
            }
            // Thrown items take a while to land, and the goals must be met before the done button
            // can answer.
            game.RunUntil(() => card.AreGoalsSatisfied && !game.Board.Grid.IsAnyItemMoving());
            // The strip scrolls to the timed task if it appears meanwhile.
            for (int round = 0; round < 10; round++)
            {
                game.TaskStrip.ScrollToEntry(card.Node);
                game.RunFrames(18, 1 / 30f);
                // A timed card with inactive content is still about to appear and would scroll the
                // strip away, so the loop goes on. Each round lasts 18 / 30 = 0.6 seconds, ten
                // rounds 6 seconds.
                if (game.FindTaskCard(BoardTaskType.TimeLimited) is not { ContentNode.Active: false } && IsDoneButtonVisible(card))
                    return;
            }
            Assert.Fail("The card did not come into view.");
        }

        public void TapDoneButton(TaskCardController card)
        {
            game.TapNode(card.DoneButton.Node);
            // A tap that misses the button fails here, next to its cause, and not in a later wait.
            Assert.True(card.IsCompleted, $"the done button of task {card.CustomerTask.TaskNo} did not answer\n{game.DescribeGameState()}");
        }

        public void CompleteTask(TaskCardController card)
        {
            game.PutTaskItemsOnBoard(card);
            game.TapDoneButton(card);
            game.WaitForIdleTaskStrip();
        }

        /// <summary>Also closes popups and returns to the board.</summary>
        public void WaitForIdleTaskStrip()
        {
            // Each round lasts 9 / 30 = 0.3 seconds and removes at most one obstacle, so the wait
            // gives up after about 30 seconds of game time.
            for (int round = 0; round < 100; round++)
            {
                game.RunFrames(9, 1 / 30f);
                if (Pointer.IsBlocked)
                    continue;
                if (PopupManager.FindPopupInTopLayer<BasePopup>() is { } popup)
                {
                    // These two popups are dismissed by a tap in the middle of the screen, the
                    // others through their close handler.
                    if (popup is RewardPresentationPopup or SpecialTaskPopup)
                        game.Tap(Screen.Size / 2);
                    else
                        popup.OnCloseClicked();
                }
                else if (game.User.IsLevelUpPending())
                {
                    // Nothing can be closed yet, so the loop waits for the popup of the level-up
                    // to open.
                    continue;
                }
                else if (game.ScreenName == "home")
                {
                    BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
                }
                else if (game.TaskStrip.IsTaskStripIdle && !game.TaskCards.Exists(card => card.IsCompleted))
                {
                    // New cards appear one frame after the others have stopped.
                    game.RunFrames(2);
                    // Checked a second time, because a card that has just appeared sets the strip
                    // in motion again.
                    if (game.TaskStrip.IsTaskStripIdle)
                        return;
                }
            }
            Assert.Fail(
                $"The task strip did not become idle.\n{game.DescribeGameState()}{string.Join("\n", game.LogMessages.TakeLast(15))}"
            );
        }
    }
}
