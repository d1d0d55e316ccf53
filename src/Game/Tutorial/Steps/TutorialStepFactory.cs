using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Defines all tutorial steps.</summary>
public static partial class TutorialStepFactory
{
    public static readonly ItemInfo TutorialChest = new(ItemSetIDs.WelcomeChest, 1);

    public static bool UsesAlternativeItemSets => CurrentGame.Balance.ShownBoardItemSetsConfig.UseVariantItemDictionary;

    private static PlayerSave PlayerSave => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;
    private static BoardScreenView BoardScreen => BoardSceneController.Instance!.BoardScreenView;
    private static BoardTopBar TopBar => BoardScreen.TopBarSelector.BoardTopBar;

    /// <summary>Creates the steps that are both listed in the content and defined here.</summary>
    public static IEnumerable<TutorialStepBase> CreateAllSteps(TutorialController tutorial)
    {
        foreach (var config in TutorialStepConfig.LoadAllStepConfigs())
        {
            if (CreateStep(config.Index) is not { } step)
                continue;
            step.Initialize(tutorial, config);
            yield return step;
        }
    }

    public static TutorialStepBase? CreateStep(TutorialStepId stepId) =>
        CreateIntroStep(stepId)
        ?? CreateStepOfFirstPlayerLevels(stepId)
        ?? CreateBoardBasicsStep(stepId)
        ?? CreateBoosterStep(stepId)
        ?? CreateBoxStep(stepId)
        ?? CreateChestStep(stepId)
        ?? CreateSewingMachineStep(stepId)
        ?? CreateVendingMachineStep(stepId)
        ?? CreateHomeScreenOrPopupStep(stepId)
        ?? CreateFeatureStep(stepId)
        ?? FeatureList.AllFeatures.Select(feature => feature.CreateTutorialStep(stepId)).FirstOrDefault(step => step != null);

    private static TutorialStepBase? CreateIntroStep(TutorialStepId stepId) =>
        stepId switch
        {
            FirstMerge => new FirstMergeTutorialStep(),
            SecondMerge => new MergeForTaskTutorialStep(new(ItemSetIDs.MakeUp, 3), hintLevels: [2, 1]),
            FirstCustomer => new MergeForTaskTutorialStep(new(ItemSetIDs.MakeUp, 4), hintLevels: [1, 2, 3])
            {
                AreTaskCardsHighlighted = true,
            },
            FirstDelivery => new TaskDeliveryTutorialStep(taskNo: 1) { ReportsCompletion = false },
            FirstSpawner => new FirstSpawnerTutorialStep(ItemSetIDs.MakeUp),
            MergeLipstick => new MergeForTaskTutorialStep(new(ItemSetIDs.MakeUp, 3), hintLevels: [1, 2]),
            SecondDelivery => new TaskDeliveryTutorialStep(taskNo: 2) { ReportsCompletion = false },
            ReadCard => new TaskCardTutorialStep(task => task.TaskNo == 3),
            SpawnHairThings => new FirstSpawnerTutorialStep(ItemSetIDs.HairAndHats),
            MergeComb => new MergeForTaskTutorialStep(new(ItemSetIDs.HairAndHats, 3), hintLevels: [1, 2]),
            ThirdDelivery => new TaskDeliveryTutorialStep(taskNo: 3) { ReportsCompletion = false },
            GoHome => new ButtonTutorialStep(() => BoardScreen.HomeButton.Node, TutorialHandOrArrow.ArrowFromAbove)
            {
                FindOtherNodeToHighlight = () => TopBar.CoinPanel,
            },
            WelcomeHome => new CharacterSpeechTutorialStep(),
            MakeoverButton => new MakeoverListTutorialStep(),
            FirstMakeover => new FirstMakeoverTutorialStep(),
            BackToBoard => new HomeScreenButtonTutorialStep(home => home.PlayButtonNode),
            _ => null,
        };

    private static TutorialStepBase? CreateStepOfFirstPlayerLevels(TutorialStepId stepId) =>
        stepId switch
        {
            FirstJelly => new JellyTutorialStep { IsActionAlreadyDone = JellyTutorialStep.IsJellyAlreadyRemoved },
            Avatar => new ButtonTutorialStep(FindPlayerAvatar, TutorialHandOrArrow.ArrowFromBelow)
            {
                OpenCondition = () => PlayerSave.BoardTask.IsTaskCompleted(4),
            },
            AvatarAgain => new ButtonTutorialStep(FindPlayerAvatar, TutorialHandOrArrow.ArrowFromBelow)
            {
                OpenCondition = () => IsStepCompleted(Avatar),
            },
            TwoGoals => new TaskCardTutorialStep(task => task.SplitIntoSingleItemGoals().Count == 2),
            FirstClouds => new ButtonTutorialStep(FindFirstBoardCloud, TutorialHandOrArrow.Hand)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            MergeTotes => new DragItemTutorialStep(() => FindPairToMerge(new(ItemSetIDs.SportsBag, 3)))
            {
                IsActionAlreadyDone = () => FindSportsBag() != null,
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            SecondSpawner => new SpawnerTutorialStep(FindSportsBag)
            {
                SelectsSpawnerWhenStepOpens = true,
                SpawnsTutorialItems = true,
                NextSteps = [GoalChain],
            },
            GoalChain => new TaskGoalTutorialStep(ItemSetIDs.Sportswear),
            AutoSpawner => new AutoSpawnerTutorialStep(),
            _ => null,
        };

    private static TutorialStepBase? CreateBoardBasicsStep(TutorialStepId stepId) =>
        stepId switch
        {
            FreeRefill => new EnergyRefillTutorialStep
            {
                PausesGame = false,
                CanCompleteWithoutBeingShown = true,
                FindOtherNodeToHighlight = () => TopBar.EnergyPanel,
            },
            Collectable => new CollectCurrencyItemTutorialStep(),
            EmptySpawner => new SelectedItemButtonTutorialStep(
                FindEmptySpawner,
                strip => strip.RechargeSpawnerWithGemsButton,
                TutorialHandOrArrow.ArrowFromBelow
            )
            {
                PausesGame = false,
                CanCompleteWithoutBeingShown = true,
            },
            StoreItem => new InventoryTutorialStep { PausesGame = false, NextSteps = [OpenBag] },
            OpenBag => new ButtonTutorialStep(() => BoardScreen.InventoryButton.Node, TutorialHandOrArrow.Hand),
            RemoveItem => new SelectedItemButtonTutorialStep(FindItemToSell, strip => strip.SellButton, TutorialHandOrArrow.Hand)
            {
                PausesGame = false,
                OpenCondition = () => Board.IsFull() && PlayerSave.BoardTask.GetCompletedTaskCountOfAllTypes() >= 25,
            },
            UndoRemoval => new UndoRemovalTutorialStep { PausesGame = false },
            Bubble => new BubbleTutorialStep { PausesGame = false, NextSteps = [PopBubble] },
            PopBubble => new BubblePopTutorialStep
            {
                PausesGame = false,
                CanCompleteWithoutBeingShown = true,
                StepsToCompleteWithThis = [Bubble],
            },
            _ => null,
        };

    private static TutorialStepBase? CreateBoosterStep(TutorialStepId stepId)
    {
        return stepId switch
        {
            Scissors => CreateButtonStep(BoosterType.Axe, useStep: UseScissors),
            UseScissors => CreateTargetStep(BoosterType.Axe, buttonStep: Scissors, BoosterTargetTutorialStep.ChooseItemToSplit),
            Wand => CreateButtonStep(BoosterType.Wand, useStep: UseWand),
            UseWand => CreateTargetStep(BoosterType.Wand, buttonStep: Wand, Enumerable.FirstOrDefault),
            Charger => CreateButtonStep(BoosterType.Charger, useStep: UseCharger),
            UseCharger => CreateTargetStep(BoosterType.Charger, buttonStep: Charger, BoosterTargetTutorialStep.ChooseSpawnerToCharge),
            Dart => CreateButtonStep(BoosterType.Dart, useStep: UseDart),
            UseDart => CreateTargetStep(BoosterType.Dart, buttonStep: Dart, Enumerable.FirstOrDefault),
            _ => null,
        };

        static BoosterButtonTutorialStep CreateButtonStep(BoosterType type, TutorialStepId useStep) =>
            new(type)
            {
                PausesGame = false,
                SavesCompletion = false,
                NextSteps = [useStep],
            };

        static BoosterTargetTutorialStep CreateTargetStep(
            BoosterType type,
            TutorialStepId buttonStep,
            Func<List<ItemController>, ItemController?> choose
        ) => new(type, choose) { CanCompleteWithoutBeingShown = true, StepsToCompleteWithThis = [buttonStep] };
    }

    private static TutorialStepBase? CreateHomeScreenOrPopupStep(TutorialStepId stepId) =>
        stepId switch
        {
            NewCharacterSpeaks or CharacterLovesRoom => new CharacterSpeechTutorialStep
            {
                SavesCompletion = false,
                ReportsCompletion = false,
            },
            ButtonByArrow => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromTheSide) { SavesCompletion = false },
            ButtonByHand => new AssignedButtonTutorialStep(TutorialHandOrArrow.Hand) { StepsToCompleteWithThis = [ButtonByArrow] },
            SecondButtonByHand => new AssignedButtonTutorialStep(TutorialHandOrArrow.Hand),
            HomeScreenButton => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove),
            BoardEventIcon => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromTheSide),
            BoardEventInfo => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove),
            BoardEventPlay => new AssignedButtonTutorialStep(TutorialHandOrArrow.Hand),
            OpenBagForArchive => new ButtonTutorialStep(() => BoardScreen.InventoryButton.Node, TutorialHandOrArrow.Hand)
            {
                SavesCompletion = false,
                ReportsCompletion = false,
                OpenCondition = CanArchiveAnyItemChain,
            },
            ArchiveTab => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                SavesCompletion = false,
                ReportsCompletion = false,
                PausesGame = false,
                NextSteps = [ArchiveInfo],
            },
            ArchiveInfo => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                PausesGame = false,
                StepsToCompleteWithThis = [OpenBagForArchive, ArchiveTab],
            },
            SecondMakeover => new HomeScreenButtonTutorialStep(home => home.MakeoverButtonNode)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            PlayLevelTwo => new HomeScreenButtonTutorialStep(home => home.PlayButtonNode)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            ShopButton => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                SavesCompletion = false,
                OpenCondition = () => PlayerSave.User.Level == 3,
            },
            FreeSupply => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                PausesGame = false,
                StepsToCompleteWithThis = [ShopButton],
            },
            _ => null,
        };

    private static Node? FindPlayerAvatar() => TopBar.PlayerAvatar?.Node;

    private static ItemController? FindSportsBag() => FindUsableItem(ItemSetIDs.SportsBag, 4) ?? FindUsableItem(ItemSetIDs.SportsBag, 5);

    private static Node? FindFirstBoardCloud() =>
        Node.Root.GetComponentsInChildren<BoardCloud>(activeOnly: true).Find(cloud => cloud.MinPlayerLevelToOpen == 2)?.Node;

    private static bool IsStepCompleted(TutorialStepId step) => PlayerSave.IsTutorialStepCompleted(step);

    private static ItemController? FindUsableItem(int itemSetId, int level) => TutorialStepBase.FindUsableItem(new(itemSetId, level));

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
            item is { Data: TapSpawnerBoardItem or AutoSpawnerBoardItem, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
            && !item.Entity.IsInJellyOrBubbleOrBox()
            && !item.Entity.IsSpecialTaskItem(Board.BoardData)
        );

    private static ItemController? FindItemToSell() =>
        Board
            .Items.Where(item =>
                item.Data is PlainBoardItem
                && !item.Entity.IsInJellyOrBubbleOrBox()
                && item.IsSellable()
                && !TutorialStepBase.IsNeededByTaskOrMachine(item)
            )
            .MinBy(item => item.Entity.Level);

    private static bool CanArchiveAnyItemChain()
    {
        var chains = Board.Features.ItemChainManager;
        return chains.IsSpawnerShelfEnabled()
            && chains.GetArchivableChainVersions().Exists(link => link.ArchivedAtPlayerLevel <= PlayerSave.User.Level);
    }
}
