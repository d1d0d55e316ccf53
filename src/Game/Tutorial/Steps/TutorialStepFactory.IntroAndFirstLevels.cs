/*
 * Builds the steps of the intro and of the first player levels. CreateIntroStep covers the first
 * merges, the deliveries of tasks 1 to 3, the way home, the first makeover and the return to the
 * board. Its steps set neither NextSteps nor OpenCondition, so their order is not decided in that
 * switch. CreateStepOfFirstPlayerLevels holds single lessons, several of which wait for a level, a
 * completed task or an earlier step.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

public static partial class TutorialStepFactory
{
    /// <summary>
    /// The order of hintLevels differs between steps with the same goal: SecondMerge passes 2, 1
    /// and MergeLipstick passes 1, 2, both for MakeUp level 3, so the lists should not be sorted or
    /// shared. SpawnerHints is Hidden until the first delivery. Later steps that set it use
    /// NotStarted, while FirstSpawner and MergeComb leave it at its default.
    /// </summary>
    private static TutorialStepBase? CreateIntroStep(TutorialStepId stepId) =>
        stepId switch
        {
            FirstMerge => new FirstMergeTutorialStep { SpawnerHints = SpawnerHintsDuringStep.Hidden },
            SecondMerge => new MergeForTaskTutorialStep(new(ItemSetIDs.MakeUp, 3), hintLevels: [2, 1])
            {
                SpawnerHints = SpawnerHintsDuringStep.Hidden,
            },
            FirstCustomer => new MergeForTaskTutorialStep(new(ItemSetIDs.MakeUp, 4), hintLevels: [1, 2, 3])
            {
                SpawnerHints = SpawnerHintsDuringStep.Hidden,
                AreTaskCardsHighlighted = true,
            },
            FirstDelivery => new TaskDeliveryTutorialStep(taskNo: 1)
            {
                SpawnerHints = SpawnerHintsDuringStep.Hidden,
                ReportsCompletion = false,
            },
            FirstSpawner => new FirstSpawnerTutorialStep(ItemSetIDs.MakeUp),
            MergeLipstick => new MergeForTaskTutorialStep(new(ItemSetIDs.MakeUp, 3), hintLevels: [1, 2])
            {
                SpawnerHints = SpawnerHintsDuringStep.NotStarted,
            },
            SecondDelivery => new TaskDeliveryTutorialStep(taskNo: 2)
            {
                SpawnerHints = SpawnerHintsDuringStep.NotStarted,
                ReportsCompletion = false,
            },
            ReadCard => new TaskCardTutorialStep(task => task.TaskNo == 3) { SpawnerHints = SpawnerHintsDuringStep.NotStarted },
            SpawnHairThings => new FirstSpawnerTutorialStep(ItemSetIDs.HairAndHats) { SpawnerHints = SpawnerHintsDuringStep.NotStarted },
            MergeComb => new MergeForTaskTutorialStep(new(ItemSetIDs.HairAndHats, 3), hintLevels: [1, 2]),
            ThirdDelivery => new TaskDeliveryTutorialStep(taskNo: 3)
            {
                SpawnerHints = SpawnerHintsDuringStep.NotStarted,
                ReportsCompletion = false,
            },
            GoHome => new ButtonTutorialStep(() => BoardScreen.HomeButton.Node, TutorialHandOrArrow.ArrowFromAbove)
            {
                SpawnerHints = SpawnerHintsDuringStep.NotStarted,
                FindOtherNodeToHighlight = () => TopBar.CoinPanel,
                IsCompletedByScreenChange = true,
            },
            WelcomeHome => new CharacterSpeechTutorialStep(),
            MakeoverButton => new MakeoverListTutorialStep { CanCompleteWithoutBeingShown = true },
            FirstMakeover => new FirstMakeoverTutorialStep { CanCompleteWithoutBeingShown = true },
            BackToBoard => new HomeScreenButtonTutorialStep(home => home.PlayButtonNode) { IsCompletedByScreenChange = true },
            _ => null,
        };

    /// <summary>
    /// FirstClouds and MergeTotes open at exactly player level 2, not from level 2 on. Avatar waits
    /// for task 4 to be completed, and AvatarAgain waits for Avatar. TwoGoals needs a task that
    /// splits into exactly two single-item goals, so a task with three does not match.
    /// </summary>
    private static TutorialStepBase? CreateStepOfFirstPlayerLevels(TutorialStepId stepId) =>
        stepId switch
        {
            FirstJelly => new JellyTutorialStep
            {
                SpawnerHints = SpawnerHintsDuringStep.NotStarted,
                IsActionAlreadyDone = JellyTutorialStep.IsJellyAlreadyRemoved,
            },
            Avatar => new ButtonTutorialStep(FindPlayerAvatar, TutorialHandOrArrow.ArrowFromBelow)
            {
                HighlightsNewItems = false,
                OpenCondition = () => PlayerSave.BoardTask.IsTaskCompleted(4),
            },
            AvatarAgain => new ButtonTutorialStep(FindPlayerAvatar, TutorialHandOrArrow.ArrowFromBelow)
            {
                OpenCondition = () => IsStepCompleted(Avatar),
            },
            TwoGoals => new TaskCardTutorialStep(task => task.SplitIntoSingleItemGoals().Count == 2)
            {
                HighlightsNewItems = false,
                KeepsTaskStripPosition = true,
            },
            FirstClouds => new ButtonTutorialStep(FindFirstBoardCloud, TutorialHandOrArrow.Hand)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            MergeTotes => new DragItemTutorialStep(() => FindPairToMerge(new(ItemSetIDs.SportsBag, 3)))
            {
                // A sports bag of level 4 or 5 shows that the merge of two level 3 bags has been
                // made, so a player who was ahead of the tutorial need not do it again.
                IsActionAlreadyDone = () => FindSportsBag() != null,
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            SecondSpawner => new SpawnerTutorialStep(FindSportsBag)
            {
                HighlightsNewItems = false,
                SelectsSpawnerWhenStepOpens = true,
                SpawnsTutorialItems = true,
                NextSteps = [GoalChain],
            },
            GoalChain => new TaskGoalTutorialStep(ItemSetIDs.Sportswear) { HighlightsNewItems = false },
            AutoSpawner => new AutoSpawnerTutorialStep(),
            _ => null,
        };

    /// <summary>
    /// Returns null while the top bar has no avatar, so both avatar steps must cope with a missing
    /// node.
    /// </summary>
    private static Node? FindPlayerAvatar() => TopBar.PlayerAvatar?.Node;

    /// <summary>
    /// Prefers a level 4 bag and falls back to level 5, which keeps SecondSpawner usable for a
    /// player who has merged further. MergeTotes uses the same lookup as its sign of completion, so
    /// a change to these levels affects both steps.
    /// </summary>
    private static ItemController? FindSportsBag() => FindUsableItem(ItemSetIDs.SportsBag, 4) ?? FindUsableItem(ItemSetIDs.SportsBag, 5);

    /// <summary>
    /// Walks the active part of the node tree from the root at each call. The cloud must open at
    /// exactly level 2, the same level that FirstClouds requires of the player. The result is null
    /// if no such cloud is active.
    /// </summary>
    private static Node? FindFirstBoardCloud() =>
        Node.Root.GetComponentsInChildren<BoardCloud>(activeOnly: true).Find(cloud => cloud.MinPlayerLevelToOpen == 2)?.Node;
}
