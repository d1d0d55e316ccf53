/*
 * Puts a player into a situation in which no customer can be served and checks that the tutorial
 * with the way out opens without delay. Each StuckSituation holds the level, the expected steps,
 * an action that blocks the player and a check that she is free again. The theory looks one up by
 * name, plays the bubble tutorial first so that another lesson has only just ended, and then
 * blocks the player and follows what opens. The other tests cover closing a tutorial with Escape
 * and the order of the lessons about storing and removing items.
 */
using static Tests.ItemCodes;
using Step = RibbonRoom.TutorialStepId;

namespace Tests.TutorialTests;

/// <summary>A player who cannot serve any customer without a certain tutorial gets it at once, even right after another tutorial.</summary>
public sealed class StuckPlayerTutorialTests
{
    /// <param name="HelpfulSteps">The tutorial steps that help the player.</param>
    private sealed record StuckSituation(
        int PlayerLevel,
        Step[] HelpfulSteps,
        Action<TutorialTestGame> BlockPlayer,
        Func<TutorialTestGame, bool> IsSolved
    );

    /// <summary>
    /// The key serves as the theory's argument and finds the entry again, because the delegates
    /// themselves would make poor test data. A new entry is tested in both profiles without further
    /// changes.
    /// </summary>
    private static readonly Dictionary<string, StuckSituation> StuckSituationsByName = new()
    {
        ["an empty spawner"] = new(
            6,
            [Step.EmptySpawner],
            game => game.EmptyFirstSpawner(),
            game => game.FirstSpawner.SpawnerTaps.CanSpawnNow(isFree: true)
        ),
        ["a full board"] = new(6, [Step.StoreItem, Step.OpenBag], game => game.FillBoardBySpawning(), HasFreeCell),
        ["a full board, with a known bag"] = new(6, [Step.RemoveItem, Step.UndoRemoval], game => game.FillBoardBySpawning(), _ => true),
        ["a full board and a full bag"] = new(
            6,
            [Step.RemoveItem, Step.UndoRemoval],
            game =>
            {
                // The bag is filled before the board, so that by the time the board is full,
                // storing an item is no way out.
                var bag = game.Player.Inventory;
                while (!bag.IsFull())
                    bag.InventoryItems.Add(new ItemEntity { SetID = HairSetId, Level = 4 });
                game.FillBoardBySpawning();
            },
            game =>
            {
                // The second tutorial step has put the removed item back.
                game.TapItem(game.Board.Items.First(item => item.Entity is { SetID: MakeupSetId, Level: 3 }));
                // The tap selects the item, and the sell button acts on that selection. Each tap
                // gets some time to take effect before the next check.
                game.RunFor(0.5f);
                game.Tap("SellButtonController");
                game.RunFor(1);
                return HasFreeCell(game);
            }
        ),
        ["tasks that need a closed box, at level 4"] = CreateSituationSolvedByDiscoveryBox(
            4,
            Step.BathroomBox,
            ItemSetIDs.BathroomDiscoveryBox,
            BathSetId
        ),
        ["tasks that need a closed box, at level 5"] = CreateSituationSolvedByDiscoveryBox(
            5,
            Step.GardenBox,
            ItemSetIDs.GardenDiscoveryBox,
            ToySetId
        ),
        ["tasks that need a closed box, at level 6"] = CreateSituationSolvedByDiscoveryBox(
            6,
            Step.CoffeeBox,
            ItemSetIDs.CoffeeDiscoveryBox,
            CoffeeSetId
        ),
        ["tasks that need a closed box, at level 7"] = CreateSituationSolvedByDiscoveryBox(
            7,
            Step.SewingBox,
            ItemSetIDs.SewingDiscoveryBox,
            ClothesSetId
        ),
        ["tasks that need a closed box, at level 8"] = CreateSituationSolvedByDiscoveryBox(
            8,
            Step.SnackBox,
            ItemSetIDs.SnackDiscoveryBox,
            SweetSetId
        ),
        ["tasks that need a closed box, at level 10"] = CreateSituationSolvedByDiscoveryBox(
            10,
            Step.LaterBox,
            ItemSetIDs.CameraDiscoveryBox,
            PhotoSetId
        ),
        ["tasks that need a machine that has never run"] = new(
            7,
            [Step.SewingThread],
            game =>
            {
                // The tasks want clothes, and both the machine and the box for it lie on the
                // board. What is missing is the knowledge of how to use them, so the expected help
                // is the step about the thread.
                SetTaskGoals(game, ClothesSetId);
                game.PutItem(SewingMachineLevel1, 2, 5);
                game.PutItem(SewingBoxLevel4, 4, 5);
            },
            _ => true
        ),
    };

    public static TheoryData<string, string> SituationNamesAndConfigProfiles
    {
        get
        {
            TheoryData<string, string> rows = [];
            foreach (var name in StuckSituationsByName.Keys)
            {
                // Both profiles run through the same situations, so the help must not depend on
                // the profile.
                rows.Add(name, "default");
                rows.Add(name, "group-a");
            }
            return rows;
        }
    }

    [Theory]
    [MemberData(nameof(SituationNamesAndConfigProfiles))]
    public void StuckPlayerIsHelpedRightAfterAnotherTutorial(string problem, string profile)
    {
        // A record from the static dictionary is shared by both rows of its name; its delegates
        // get the game as an argument and keep no state of their own.
        var situation = StuckSituationsByName[problem];
        using var game = new TutorialTestGame(profile).StartWithTutorials(situation.PlayerLevel, Step.Bubble, Step.PopBubble);
        // Must come before the reset and the blocking. Otherwise the helpful step would open first
        // and the test would not show that it comes right after another tutorial.
        FollowBubbleTutorial();

        // The game explains a box only if neither its tutorial nor its hint is completed.
        foreach (var step in (Step[])[.. situation.HelpfulSteps, Step.BathroomBoxHint, Step.GardenBoxHint, Step.CoffeeBoxHint])
            game.Player.ResetTutorialStep(step);
        situation.BlockPlayer(game);
        game.AutoPlayer.FollowTutorial();

        // Compares the whole history in order, so an extra step, a missing one or a wrong order
        // fails the test as well.
        Assert.Equal([Step.Bubble, Step.PopBubble, .. situation.HelpfulSteps], game.SeenSteps);
        // Seeing the steps is not enough: the player must also be able to go on. Entries with a
        // check that returns true rely on the steps alone.
        Assert.True(situation.IsSolved(game), game.DescribeGameState());

        void FollowBubbleTutorial()
        {
            game.PutItem($"{MakeupLevel4} bubbled", 3, 5);
            game.AutoPlayer.FollowTutorial();
            Assert.Equal([Step.Bubble, Step.PopBubble], game.SeenSteps);
        }
    }

    [Theory]
    [InlineData("default")]
    [InlineData("group-a")]
    public void ClosingTheAvatarTutorialTwiceDoesNotStopTheTutorialOfTheFirstBox(string profile)
    {
        using var game = new TutorialTestGame(profile);
        game.Start();
        CloseAvatarTutorial();
        // The first closing must not hold up the game, which goes on to level two, where the
        // avatar tutorial is due a second time.
        game.PlayUntilStep(Step.PlayLevelTwo);
        CloseAvatarTutorial();

        game.PlayUntilStep(Step.OpenFirstBox);

        void CloseAvatarTutorial()
        {
            game.PlayUntilStep(Step.Avatar);
            // The step gets a second on the screen before Escape closes it.
            game.RunFor(1);
            game.PressKey(Key.Escape);
        }
    }

    [Fact]
    public void RemovingItemsIsNotTaughtRightAfterStoringThemInTheInventory()
    {
        using var game = StartWithTutorialsForAFullBoard();
        game.FillBoardBySpawning();
        game.AutoPlayer.FollowTutorial();
        // Confirms that the player was just taught to store items, which is the condition for the
        // silence checked below.
        Assert.Equal([Step.StoreItem, Step.OpenBag], game.SeenSteps);

        // The spawner fills the cell of the stored item.
        game.TapFirstSpawnerTwice();
        game.AutoPlayer.FollowTutorial();
        // The board has to be full again, or the missing lesson about removing items would prove
        // nothing.
        Assert.False(HasFreeCell(game));
        Assert.Equal([Step.StoreItem, Step.OpenBag], game.SeenSteps);
    }

    [Fact]
    public void RemovingItemsIsTaughtAfterThePlayerHasClosedTheTutorialAboutTheInventoryTwice()
    {
        using var game = StartWithTutorialsForAFullBoard();
        // Saved before the board fills up, because the choice between storing and removing is made
        // when the full board calls for a lesson.
        game.SaveThatTopicWasClosedTwice(Step.StoreItem);
        game.FillBoardBySpawning();

        game.AutoPlayer.FollowTutorial();

        Assert.Equal([Step.RemoveItem, Step.UndoRemoval], game.SeenSteps);
        Assert.True(game.AreStepsCompleted(Step.RemoveItem, Step.UndoRemoval));
    }

    /// <summary>
    /// All four steps are open to learning, so the game itself has to choose between the storing
    /// pair and the removing pair.
    /// </summary>
    private static TutorialTestGame StartWithTutorialsForAFullBoard() =>
        new TutorialTestGame().StartWithTutorials(playerLevel: 6, Step.StoreItem, Step.OpenBag, Step.RemoveItem, Step.UndoRemoval);

    /// <summary>The spawner of the wanted items is still in the new box of the level.</summary>
    private static StuckSituation CreateSituationSolvedByDiscoveryBox(int playerLevel, Step step, int boxSetId, int wantedSetId) =>
        new(
            playerLevel,
            [step],
            game =>
            {
                // The goals are changed before the box is won, so the player already lacks the
                // wanted items when the box becomes available. The situation counts as solved once
                // the box lies on the board.
                SetTaskGoals(game, wantedSetId);
                game.AddWonItem(boxSetId);
            },
            game => game.Board.Items.Any(item => item.Entity.SetID == boxSetId)
        );

    /// <summary>
    /// Replaces the goals of all active tasks, since a single task with other goals could still be
    /// served and the player would not be stuck.
    /// </summary>
    private static void SetTaskGoals(TutorialTestGame game, int itemSetId)
    {
        foreach (var task in game.Player.BoardTask.ActiveTasks)
            task.Goals = [new(itemSetId, 3, 1)];
    }

    private static bool HasFreeCell(TutorialTestGame game) => !game.Board.Grid.IsFull();
}
