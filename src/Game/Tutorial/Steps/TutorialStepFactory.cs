using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

/// <summary>The script of the tutorial: which pattern each step follows, with which items and buttons.</summary>
public static partial class TutorialStepFactory
{
    public static readonly ItemInfo LessonChest = new(ItemSetIDs.WelcomeChest, 1);

    public static bool UsesVariantItems => CurrentGame.Balance.BalanceItemSetConfig.UseVariantItemDictionary;

    private static BoardEntity Player => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;
    private static GameplayScaledCanvasView BoardScreen => SceneController.Instance!.GameplayScaledCanvasView;
    private static GameplayCollectableController TopBar => BoardScreen.UserInfoController.GameplayCollectableController;

    /// <summary>A step is scripted when it is both listed in the content and known here.</summary>
    public static IEnumerable<TutorialStepBase> CreateAllTutorialSteps(TutorialController tutorial)
    {
        foreach (var config in TutorialStepConfig.LoadAll())
        {
            if (Create(config.Index) is not { } step)
                continue;
            step.Initialize(tutorial, config);
            yield return step;
        }
    }

    public static TutorialStepBase? Create(TutorialIndex index) =>
        Opening(index)
        ?? FirstLevels(index)
        ?? BoardTools(index)
        ?? Boosters(index)
        ?? Boxes(index)
        ?? Chest(index)
        ?? SewingMachine(index)
        ?? VendingMachine(index)
        ?? Screens(index)
        ?? Features(index)
        ?? FeatureList.All.Select(feature => feature.CreateLesson(index)).FirstOrDefault(step => step != null);

    private static TutorialStepBase? Opening(TutorialIndex index) =>
        index switch
        {
            FirstMerge => new FirstMergeStep(),
            SecondMerge => new MergeUpStep(new(ItemSetIDs.MakeUp, 3), 2, 1),
            FirstCustomer => new MergeUpStep(new(ItemSetIDs.MakeUp, 4), 1, 2, 3) { ShowsTasks = true },
            FirstDelivery => new DeliveryStep(1) { IsReported = false },
            FirstSpawner => new FirstSpawnerStep(ItemSetIDs.MakeUp),
            MergeLipstick => new MergeUpStep(new(ItemSetIDs.MakeUp, 3), 1, 2),
            SecondDelivery => new DeliveryStep(2) { IsReported = false },
            ReadCard => new TaskCardStep(task => task.TaskNo == 3),
            SpawnHairThings => new FirstSpawnerStep(ItemSetIDs.HairAndHats),
            MergeComb => new MergeUpStep(new(ItemSetIDs.HairAndHats, 3), 1, 2),
            ThirdDelivery => new DeliveryStep(3) { IsReported = false },
            GoHome => new ButtonStep(() => BoardScreen.HomeButton.Node, GuideKind.ArrowFromAbove) { Beside = () => TopBar.CoinBackground },
            WelcomeHome => new SpeechStep(),
            MakeoverButton => new MakeoverListStep(),
            FirstMakeover => new FirstMakeoverStep(),
            BackToBoard => new HomeButtonStep(home => home.MetaPlayButton),
            _ => null,
        };

    private static TutorialStepBase? FirstLevels(TutorialIndex index) =>
        index switch
        {
            FirstJelly => new JellyStep { IsKnown = JellyStep.IsTwinWithoutJelly },
            Avatar => new ButtonStep(FindAvatar, GuideKind.ArrowFromBelow) { When = () => Player.BoardTask.IsTaskCompleted(4) },
            AvatarAgain => new ButtonStep(FindAvatar, GuideKind.ArrowFromBelow) { When = () => IsDone(Avatar) },
            TwoGoals => new TaskCardStep(task => task.GetGoals().Count == 2),
            FirstClouds => new ButtonStep(FindFirstCloud, GuideKind.Hand) { When = () => Player.User.Level == 2 },
            MergeTotes => new DragStep(() => Twins(new(ItemSetIDs.SportsBag, 3)))
            {
                IsKnown = () => FindSportsBag() != null,
                When = () => Player.User.Level == 2,
            },
            SecondSpawner => new SpawnerStep(FindSportsBag)
            {
                IsPreselected = true,
                IsScripted = true,
                Then = [GoalChain],
            },
            GoalChain => new TaskGoalStep(ItemSetIDs.Sportswear),
            AutoSpawner => new AutoSpawnerStep(),
            _ => null,
        };

    private static TutorialStepBase? BoardTools(TutorialIndex index) =>
        index switch
        {
            FreeRefill => new EnergyRefillStep
            {
                ChangesState = false,
                IsLearnedAlone = true,
                Beside = () => TopBar.EnergyPanelBackground,
            },
            Collectable => new CollectableStep(),
            EmptySpawner => new StripButtonStep(FindEmptySpawner, strip => strip.GemSkipButton, GuideKind.ArrowFromBelow)
            {
                ChangesState = false,
                IsLearnedAlone = true,
            },
            StoreItem => new StoringStep { ChangesState = false, Then = [OpenBag] },
            OpenBag => new ButtonStep(() => BoardScreen.InventoryButton.Node, GuideKind.Hand),
            RemoveItem => new StripButtonStep(FindItemToSell, strip => strip.SellButton, GuideKind.Hand)
            {
                ChangesState = false,
                When = () => Board.IsFull() && Player.BoardTask.GetTotalCompletedTaskCount() >= 25,
            },
            UndoRemoval => new UndoStep { ChangesState = false },
            Bubble => new BubbleStep { ChangesState = false, Then = [PopBubble] },
            PopBubble => new BubblePopStep
            {
                ChangesState = false,
                IsLearnedAlone = true,
                Covers = [Bubble],
            },
            _ => null,
        };

    private static TutorialStepBase? Boosters(TutorialIndex index)
    {
        return index switch
        {
            Scissors => Press(BoosterType.Axe),
            UseScissors => Use(BoosterType.Axe, BoosterTargetStep.ChooseToSplit),
            Wand => Press(BoosterType.Wand),
            UseWand => Use(BoosterType.Wand, Enumerable.FirstOrDefault),
            Charger => Press(BoosterType.Charger),
            UseCharger => Use(BoosterType.Charger, BoosterTargetStep.ChooseToCharge),
            Dart => Press(BoosterType.Dart),
            UseDart => Use(BoosterType.Dart, Enumerable.FirstOrDefault),
            _ => null,
        };

        BoosterButtonStep Press(BoosterType type) =>
            new(type)
            {
                ChangesState = false,
                IsRecorded = false,
                Then = [index + 1],
            };

        BoosterTargetStep Use(BoosterType type, Func<List<ItemController>, ItemController?> choose) =>
            new(type, choose) { IsLearnedAlone = true, Covers = [index - 1] };
    }

    private static TutorialStepBase? Screens(TutorialIndex index) =>
        index switch
        {
            NewCharacterSpeaks or CharacterLovesRoom => new SpeechStep { IsRecorded = false, IsReported = false },
            ButtonByArrow => new HandedButtonStep(GuideKind.ArrowFromTheSide) { IsRecorded = false },
            ButtonByHand => new HandedButtonStep(GuideKind.Hand) { Covers = [ButtonByArrow] },
            SecondButtonByHand => new HandedButtonStep(GuideKind.Hand),
            HomeScreenButton => new HandedButtonStep(GuideKind.ArrowFromAbove),
            BoardEventIcon => new HandedButtonStep(GuideKind.ArrowFromTheSide),
            BoardEventInfo => new HandedButtonStep(GuideKind.ArrowFromAbove),
            BoardEventPlay => new HandedButtonStep(GuideKind.Hand),
            OpenBagForArchive => new ButtonStep(() => BoardScreen.InventoryButton.Node, GuideKind.Hand)
            {
                IsRecorded = false,
                IsReported = false,
                When = IsArchiveLevelReached,
            },
            ArchiveTab => new HandedButtonStep(GuideKind.ArrowFromAbove)
            {
                IsRecorded = false,
                IsReported = false,
                ChangesState = false,
                Then = [ArchiveInfo],
            },
            ArchiveInfo => new HandedButtonStep(GuideKind.ArrowFromBelow)
            {
                ChangesState = false,
                Covers = [OpenBagForArchive, ArchiveTab],
            },
            SecondMakeover => new HomeButtonStep(home => home.MetaTasksButton) { When = () => Player.User.Level == 2 },
            PlayLevelTwo => new HomeButtonStep(home => home.MetaPlayButton) { When = () => Player.User.Level == 2 },
            ShopButton => new HandedButtonStep(GuideKind.ArrowFromBelow) { IsRecorded = false, When = () => Player.User.Level == 3 },
            FreeSupply => new HandedButtonStep(GuideKind.ArrowFromAbove) { ChangesState = false, Covers = [ShopButton] },
            _ => null,
        };

    private static Node? FindAvatar() => TopBar.AvatarButtonController?.Node;

    private static ItemController? FindSportsBag() => Find(ItemSetIDs.SportsBag, 4) ?? Find(ItemSetIDs.SportsBag, 5);

    private static Node? FindFirstCloud() =>
        Node.Root.GetAllInChildren<BoardCloudItemController>(activeOnly: true).Find(cloud => cloud.UnlockLevel == 2)?.Node;

    private static bool IsDone(TutorialIndex step) => Player.IsTutorialStepCompleted(step);

    private static ItemController? Find(int setID, int level) => TutorialStepBase.Find(new(setID, level));

    /// <summary>The partner may still be in its jelly.</summary>
    private static (ItemController?, ItemController?) Twins(ItemInfo kind)
    {
        var source = TutorialStepBase.Find(kind);
        return (
            source,
            Board.Items.FirstOrDefault(item =>
                item != source
                && source?.Entity.IsSameLevelAndSet(item.Entity) == true
                && item.Entity is { IsBoxed: false, IsBubbled: false }
            )
        );
    }

    private static ItemController? FindEmptySpawner() =>
        Board.Items.FirstOrDefault(item =>
            item is { Data: BoardItemDefaultSpawner or BoardItemAutoSpawner, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
            && !item.Entity.IsInactiveItem()
            && !item.Entity.IsSpecialTaskItem(Board.BoardData)
        );

    private static ItemController? FindItemToSell() =>
        Board
            .Items.Where(item =>
                item.Data is BoardItemDefault && !item.Entity.IsInactiveItem() && item.IsSellable() && !TutorialStepBase.IsAwaited(item)
            )
            .MinBy(item => item.Entity.Level);

    private static bool IsArchiveLevelReached() =>
        Board.Features.ItemChainManager is var chains
        && chains.IsInventoryLogicActive()
        && chains.GetPossibleArchiveLinks().Exists(link => link.ArchiveLevel <= Player.User.Level);
}
