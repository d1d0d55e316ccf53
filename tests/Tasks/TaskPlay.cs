/*
 * Adds to HeadlessGame the steps that tests of tasks share. StartAt writes a starting point into
 * the record and reopens the game from it; Supply then makes a card ready and visible, PressDone
 * taps it, and Settle plays on until the strip is at rest. Serve runs the last three in that
 * order. Board, strip and cards are looked up at each access, so the helpers keep no state of
 * their own.
 */
namespace Tests.TasksTests;

/// <summary>The few things that tests of tasks do to the running game.</summary>
internal static class TaskPlay
{
    private static bool IsInView(BoardTaskItemController card) => Camera.CurrentView.Contains(card.DoneButton.Node.WorldPosition);

    extension(HeadlessGame game)
    {
        public BoardTaskEntity Tasks => game.Board.BoardTask;

        public BoardScrollableAreaController Strip => game.Board.BoardScrollableAreaController;

        public List<BoardTaskItemController> Cards => game.Strip.GetBoardTaskItemControllers();

        public BoardTaskItemController? CardOf(BoardTaskType type) => game.Cards.Find(card => card.BoardTaskType == type);

        public void TapOn(Node node) => game.Tap(Camera.ToScreen(node.WorldRect.Center));

        /// <summary>Starts at a level, with the tasks before it done, no lessons left and an empty board.</summary>
        public HeadlessGame StartAt(int level)
        {
            game.Start();
            var user = game.User;
            (user.Level, user.LevelXP, user.TotalXP) = (level, 0, game.Board.LevelData.GetMinMaxXPOfLevel(level)[0]);
            game.Tasks.ActiveTasks.Clear();
            // Level 1 needs its own case, because the search names a finished task even when the
            // player has hardly any XP, and task 1 would then count as done.
            game.Tasks.CompletedMaxTaskNoInRow = level == 1 ? 0 : game.Board.BoardTaskData.FindClosestTaskBoundary(user.TotalXP).TaskNo;
            // Locked cells and items of set 10 stay. An empty position passes the filter too,
            // since a null set differs from 10.
            game.Board.BoardEntity.Positions.Where(position => !position.Cell.IsLocked && position.Item?.SetID != 10)
                .ToList()
                .ForEach(position => position.Clear());
            // Saving must come before reopening, so that the board and its cards are built from
            // the edited record.
            game.Board.Save();
            game.Reopen();
            game.Settle();
            return game;
        }

        public void CrashAndStart()
        {
            game.CrashWhenSaved();
            game.Settle();
        }

        /// <summary>Puts what a card lacks on the board and scrolls to it.</summary>
        public void Supply(BoardTaskItemController card)
        {
            // Asks again after each item, since every delivery changes what is missing. The pair
            // found holds the item set and the level.
            while (card.BoardTaskItem.FindMissingItemForReadyToDone(game.Board.BoardEntity) is [var missing, ..])
            {
                Assert.False(game.Board.IsFull());
                var entity = ItemEntityFactory.Make(new(missing[0], missing[1]), RewardHistoryEntity.Get());
                EventBus<BoardEvent.RemoveFromRewardUI>.Raise(new(entity, game.Board.FindItemData(missing[0], missing[1])!));
            }
            game.StepUntil(() => card.IsDoneable && !game.Board.IsAnyItemMoving());
            // The day's timed task may be rung in meanwhile, and draws the view to itself.
            for (int round = 0; round < 10; round++)
            {
                // Each round scrolls to the card and waits 18 frames, or 0.6 seconds. It ends only
                // if the button is in view and there is no timed card whose container is still
                // inactive, as that one could pull the view away afterwards.
                EventBus<TaskEvent.FocusScrollableItem>.Raise(new(card.Node));
                game.Frames(18, 1 / 30f);
                if (game.CardOf(BoardTaskType.TimeLimited) is not { TaskContainerRect.Active: false } && IsInView(card))
                    return;
            }
            Assert.Fail("The card did not come into view.");
        }

        public void PressDone(BoardTaskItemController card)
        {
            // The tap goes to a place on the screen, so the card must be in view, as Supply leaves
            // it.
            game.TapOn(card.DoneButton.Node);
            Assert.True(card.IsCompleted, $"the done button of task {card.BoardTaskItem.TaskNo} did not answer\n{game.Show()}");
        }

        public void Serve(BoardTaskItemController card)
        {
            game.Supply(card);
            game.PressDone(card);
            game.Settle();
        }

        /// <summary>Plays on, through level-ups and back to the board, until the strip stands still.</summary>
        public void Settle()
        {
            // A round lasts 9 frames of 1/30 second, so the strip has about 30 seconds to come to
            // rest. The order of the cases matters: a popup is dealt with before anything beneath
            // it.
            for (int round = 0; round < 100; round++)
            {
                game.Frames(9, 1 / 30f);
                if (Pointer.Blocked)
                    continue;
                if (PopupManager.GetLastActivePopup<BasePopup>() is { } popup)
                {
                    if (popup is RewardsShowAreaPopup or SpecialTaskPopup)
                        game.Tap(Screen.Size / 2);
                    else
                        popup.ClosePopupClick();
                }
                else if (game.User.TempLevelUpReward != null)
                {
                    // The level-up has yet to show its popup, so the board is not reopened before
                    // that.
                    continue;
                }
                else if (game.ScreenName == "home")
                {
                    SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
                }
                else if (game.Strip.IsAtRest && !game.Cards.Exists(card => card.IsCompleted))
                {
                    // The follow-up cards start to come one frame after the slide has ended.
                    game.Frames(2);
                    // A strip that moves again after these two frames gets another round.
                    if (game.Strip.IsAtRest)
                        return;
                }
            }
            Assert.Fail($"The strip sticks.\n{game.Show()}{string.Join("\n", game.Messages.TakeLast(15))}");
        }
    }
}
