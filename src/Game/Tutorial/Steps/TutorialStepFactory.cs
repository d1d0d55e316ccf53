using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Defines all tutorial steps: the type of each step, with its items and buttons.</summary>
public static partial class TutorialStepFactory
{
    public static readonly ItemInfo TutorialChest = new(ItemSetIDs.WelcomeChest, 1);

    public static bool UsesVariantItems => CurrentGame.Balance.BalanceItemSetConfig.UseVariantItemDictionary;

    private static BoardEntity Player => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;
    private static BoardScreenView BoardScreen => SceneController.Instance!.BoardScreenView;
    private static BoardTopBar TopBar => BoardScreen.TopBarSelector.BoardTopBar;

    /// <summary>Creates the steps that are both listed in the content and defined here.</summary>
    public static IEnumerable<TutorialStepBase> CreateAllSteps(TutorialController tutorial)
    {
        foreach (var config in TutorialStepConfig.LoadAll())
        {
            if (CreateStep(config.Index) is not { } step)
                continue;
            step.Initialize(tutorial, config);
            yield return step;
        }
    }

    public static TutorialStepBase? CreateStep(TutorialStepId stepId) =>
        CreateIntroStep(stepId)
        ?? CreateFirstLevelStep(stepId)
        ?? CreateBoardToolStep(stepId)
        ?? CreateBoosterStep(stepId)
        ?? CreateBoxStep(stepId)
        ?? CreateChestStep(stepId)
        ?? CreateSewingMachineStep(stepId)
        ?? CreateVendingMachineStep(stepId)
        ?? CreateScreenStep(stepId)
        ?? CreateFeatureStep(stepId)
        ?? FeatureList.AllFeatures.Select(feature => feature.CreateTutorialStep(stepId)).FirstOrDefault(step => step != null);

    private static TutorialStepBase? CreateIntroStep(TutorialStepId stepId) =>
        stepId switch
        {
            FirstMerge => new FirstMergeStep(),
            SecondMerge => new MergeToGoalStep(new(ItemSetIDs.MakeUp, 3), hintLevels: [2, 1]),
            FirstCustomer => new MergeToGoalStep(new(ItemSetIDs.MakeUp, 4), hintLevels: [1, 2, 3]) { AreTaskCardsHighlighted = true },
            FirstDelivery => new DeliveryStep(taskNo: 1) { IsCompletionReported = false },
            FirstSpawner => new FirstSpawnerStep(ItemSetIDs.MakeUp),
            MergeLipstick => new MergeToGoalStep(new(ItemSetIDs.MakeUp, 3), hintLevels: [1, 2]),
            SecondDelivery => new DeliveryStep(taskNo: 2) { IsCompletionReported = false },
            ReadCard => new TaskCardStep(task => task.TaskNo == 3),
            SpawnHairThings => new FirstSpawnerStep(ItemSetIDs.HairAndHats),
            MergeComb => new MergeToGoalStep(new(ItemSetIDs.HairAndHats, 3), hintLevels: [1, 2]),
            ThirdDelivery => new DeliveryStep(taskNo: 3) { IsCompletionReported = false },
            GoHome => new ButtonStep(() => BoardScreen.HomeButton.Node, PointerKind.ArrowFromAbove)
            {
                FindRelatedNode = () => TopBar.CoinPanel,
            },
            WelcomeHome => new CharacterSpeechStep(),
            MakeoverButton => new MakeoverListStep(),
            FirstMakeover => new FirstMakeoverStep(),
            BackToBoard => new HomeButtonStep(home => home.PlayButtonNode),
            _ => null,
        };

    private static TutorialStepBase? CreateFirstLevelStep(TutorialStepId stepId) =>
        stepId switch
        {
            FirstJelly => new JellyStep { IsAlreadyDone = JellyStep.IsJellyAlreadyRemoved },
            Avatar => new ButtonStep(FindAvatar, PointerKind.ArrowFromBelow) { OpenCondition = () => Player.BoardTask.IsTaskCompleted(4) },
            AvatarAgain => new ButtonStep(FindAvatar, PointerKind.ArrowFromBelow) { OpenCondition = () => IsStepCompleted(Avatar) },
            TwoGoals => new TaskCardStep(task => task.GetSingleItemGoals().Count == 2),
            FirstClouds => new ButtonStep(FindFirstCloud, PointerKind.Hand) { OpenCondition = () => Player.User.Level == 2 },
            MergeTotes => new DragStep(() => FindPairToMerge(new(ItemSetIDs.SportsBag, 3)))
            {
                IsAlreadyDone = () => FindSportsBag() != null,
                OpenCondition = () => Player.User.Level == 2,
            },
            SecondSpawner => new SpawnerStep(FindSportsBag)
            {
                SelectsSpawnerOnOpen = true,
                SpawnsTutorialItems = true,
                NextSteps = [GoalChain],
            },
            GoalChain => new TaskGoalStep(ItemSetIDs.Sportswear),
            AutoSpawner => new AutoSpawnerStep(),
            _ => null,
        };

    private static TutorialStepBase? CreateBoardToolStep(TutorialStepId stepId) =>
        stepId switch
        {
            FreeRefill => new EnergyRefillStep
            {
                PausesGame = false,
                CompletesWithoutBeingShown = true,
                FindRelatedNode = () => TopBar.EnergyPanel,
            },
            Collectable => new CollectableStep(),
            EmptySpawner => new InfoPanelButtonStep(FindEmptySpawner, strip => strip.RechargeWithGemsButton, PointerKind.ArrowFromBelow)
            {
                PausesGame = false,
                CompletesWithoutBeingShown = true,
            },
            StoreItem => new StoreItemStep { PausesGame = false, NextSteps = [OpenBag] },
            OpenBag => new ButtonStep(() => BoardScreen.InventoryButton.Node, PointerKind.Hand),
            RemoveItem => new InfoPanelButtonStep(FindItemToSell, strip => strip.SellButton, PointerKind.Hand)
            {
                PausesGame = false,
                OpenCondition = () => Board.IsFull() && Player.BoardTask.GetTotalCompletedTaskCount() >= 25,
            },
            UndoRemoval => new UndoStep { PausesGame = false },
            Bubble => new BubbleStep { PausesGame = false, NextSteps = [PopBubble] },
            PopBubble => new BubblePopStep
            {
                PausesGame = false,
                CompletesWithoutBeingShown = true,
                StepsCompletedWithThisStep = [Bubble],
            },
            _ => null,
        };

    private static TutorialStepBase? CreateBoosterStep(TutorialStepId stepId)
    {
        return stepId switch
        {
            Scissors => CreateButtonStep(BoosterType.Axe),
            UseScissors => CreateTargetStep(BoosterType.Axe, BoosterTargetStep.ChooseItemToSplit),
            Wand => CreateButtonStep(BoosterType.Wand),
            UseWand => CreateTargetStep(BoosterType.Wand, Enumerable.FirstOrDefault),
            Charger => CreateButtonStep(BoosterType.Charger),
            UseCharger => CreateTargetStep(BoosterType.Charger, BoosterTargetStep.ChooseSpawnerToCharge),
            Dart => CreateButtonStep(BoosterType.Dart),
            UseDart => CreateTargetStep(BoosterType.Dart, Enumerable.FirstOrDefault),
            _ => null,
        };

        BoosterButtonStep CreateButtonStep(BoosterType type) =>
            new(type)
            {
                PausesGame = false,
                SavesCompletion = false,
                NextSteps = [stepId + 1],
            };

        BoosterTargetStep CreateTargetStep(BoosterType type, Func<List<ItemController>, ItemController?> choose) =>
            new(type, choose) { CompletesWithoutBeingShown = true, StepsCompletedWithThisStep = [stepId - 1] };
    }

    private static TutorialStepBase? CreateScreenStep(TutorialStepId stepId) =>
        stepId switch
        {
            NewCharacterSpeaks or CharacterLovesRoom => new CharacterSpeechStep { SavesCompletion = false, IsCompletionReported = false },
            ButtonByArrow => new AssignedButtonStep(PointerKind.ArrowFromTheSide) { SavesCompletion = false },
            ButtonByHand => new AssignedButtonStep(PointerKind.Hand) { StepsCompletedWithThisStep = [ButtonByArrow] },
            SecondButtonByHand => new AssignedButtonStep(PointerKind.Hand),
            HomeScreenButton => new AssignedButtonStep(PointerKind.ArrowFromAbove),
            BoardEventIcon => new AssignedButtonStep(PointerKind.ArrowFromTheSide),
            BoardEventInfo => new AssignedButtonStep(PointerKind.ArrowFromAbove),
            BoardEventPlay => new AssignedButtonStep(PointerKind.Hand),
            OpenBagForArchive => new ButtonStep(() => BoardScreen.InventoryButton.Node, PointerKind.Hand)
            {
                SavesCompletion = false,
                IsCompletionReported = false,
                OpenCondition = IsArchiveLevelReached,
            },
            ArchiveTab => new AssignedButtonStep(PointerKind.ArrowFromAbove)
            {
                SavesCompletion = false,
                IsCompletionReported = false,
                PausesGame = false,
                NextSteps = [ArchiveInfo],
            },
            ArchiveInfo => new AssignedButtonStep(PointerKind.ArrowFromBelow)
            {
                PausesGame = false,
                StepsCompletedWithThisStep = [OpenBagForArchive, ArchiveTab],
            },
            SecondMakeover => new HomeButtonStep(home => home.MakeoverButtonNode) { OpenCondition = () => Player.User.Level == 2 },
            PlayLevelTwo => new HomeButtonStep(home => home.PlayButtonNode) { OpenCondition = () => Player.User.Level == 2 },
            ShopButton => new AssignedButtonStep(PointerKind.ArrowFromBelow)
            {
                SavesCompletion = false,
                OpenCondition = () => Player.User.Level == 3,
            },
            FreeSupply => new AssignedButtonStep(PointerKind.ArrowFromAbove)
            {
                PausesGame = false,
                StepsCompletedWithThisStep = [ShopButton],
            },
            _ => null,
        };

    private static Node? FindAvatar() => TopBar.PlayerAvatar?.Node;

    private static ItemController? FindSportsBag() => FindUsableItem(ItemSetIDs.SportsBag, 4) ?? FindUsableItem(ItemSetIDs.SportsBag, 5);

    private static Node? FindFirstCloud() =>
        Node.Root.GetComponentsInChildren<BoardCloud>(activeOnly: true).Find(cloud => cloud.UnlockLevel == 2)?.Node;

    private static bool IsStepCompleted(TutorialStepId step) => Player.IsTutorialStepCompleted(step);

    private static ItemController? FindUsableItem(int setID, int level) => TutorialStepBase.FindUsableItem(new(setID, level));

    /// <summary>Returns two equal items. The second may still be in jelly.</summary>
    private static (ItemController?, ItemController?) FindPairToMerge(ItemInfo kind)
    {
        var source = TutorialStepBase.FindUsableItem(kind);
        if (source == null)
            return (null, null);
        var partner = Board.Items.FirstOrDefault(item =>
            item != source && source.Entity.HasSameLevelAndSet(item.Entity) && item.Entity is { IsBoxed: false, IsBubbled: false }
        );
        return (source, partner);
    }

    private static ItemController? FindEmptySpawner() =>
        Board.Items.FirstOrDefault(item =>
            item is { Data: BoardItemTapSpawner or BoardItemAutoSpawner, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
            && !item.Entity.IsInJellyBubbleOrBox()
            && !item.Entity.IsSpecialTaskItem(Board.BoardData)
        );

    private static ItemController? FindItemToSell() =>
        Board
            .Items.Where(item =>
                item.Data is BoardItemPlain
                && !item.Entity.IsInJellyBubbleOrBox()
                && item.IsSellable()
                && !TutorialStepBase.IsNeededByTaskOrMachine(item)
            )
            .MinBy(item => item.Entity.Level);

    private static bool IsArchiveLevelReached()
    {
        var chains = Board.Features.ItemChainManager;
        return chains.IsSpawnerShelfEnabled() && chains.GetArchivableLinks().Exists(link => link.ArchiveLevel <= Player.User.Level);
    }
}
