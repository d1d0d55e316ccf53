namespace VevazAzovaz.Tutorial;

/// <summary>The script of the tutorial: which pattern each step follows, with which items and buttons.</summary>
public static partial class TutorialStepFactory
{
    public static readonly ItemInfo LessonChest = new(112, 1);

    public static bool UsesVariantItems => VeskModelBalanceConfig.GetBalanceConfig().BalanceItemSetConfig.UseVariantItemDictionary;

    private static BoardEntity Player => MasterController.Instance.BoardEntity;
    private static BoardController Board => SceneController.Instance!.BoardController;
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

    public static TutorialStepBase? Create(int index) =>
        Opening(index)
        ?? FirstLevels(index)
        ?? BoardTools(index)
        ?? Boosters(index)
        ?? Boxes(index)
        ?? Chest(index)
        ?? SewingMachine(index)
        ?? VendingMachine(index)
        ?? Screens(index)
        ?? SeasonPass(index)
        ?? Features(index);

    private static TutorialStepBase? Opening(int index) =>
        index switch
        {
            1 => new FirstMergeStep(),
            2 => new MergeUpStep(new(11, 3), 2, 1),
            4 => new MergeUpStep(new(11, 4), 1, 2, 3) { ShowsTasks = true },
            5 => new DeliveryStep(1),
            7 => new FirstSpawnerStep(11),
            8 => new MergeUpStep(new(11, 3), 1, 2),
            9 => new DeliveryStep(2),
            10 => new TaskCardStep(task => task.TaskNo == 3),
            11 => new FirstSpawnerStep(12),
            12 => new MergeUpStep(new(12, 3), 1, 2),
            13 => new DeliveryStep(3),
            14 => new ButtonStep(() => BoardScreen.HomeButton.Node, GuideKind.ArrowFromAbove) { Beside = () => TopBar.CoinBackground },
            15 => new SpeechStep(),
            16 => new MakeoverListStep(),
            17 => new FirstMakeoverStep(),
            19 => new HomeButtonStep(home => home.MetaPlayButton),
            _ => null,
        };

    private static TutorialStepBase? FirstLevels(int index) =>
        index switch
        {
            20 => new JellyStep(),
            21 => new ButtonStep(FindAvatar, GuideKind.ArrowFromBelow) { When = () => Player.BoardTask.IsTaskCompleted(4) },
            153 => new ButtonStep(FindAvatar, GuideKind.ArrowFromBelow) { When = () => IsDone(21) },
            27 => new TaskCardStep(task => task.GetGoals().Count == 2),
            28 => new ButtonStep(FindFirstCloud, GuideKind.Hand) { When = () => Player.User.Level == 2 },
            115 => new DragStep(() => Twins(new(20, 3))) { When = () => Player.User.Level == 2 },
            62 => new SpawnerStep(() => Find(20, 4) ?? Find(20, 5))
            {
                IsPreselected = true,
                IsScripted = true,
                Then = [63],
            },
            63 => new TaskGoalStep(21),
            64 => new AutoSpawnerStep(),
            _ => null,
        };

    private static TutorialStepBase? BoardTools(int index) =>
        index switch
        {
            35 => new EnergyRefillStep { ChangesState = false, Beside = () => TopBar.EnergyPanelBackground },
            37 => new CollectableStep(),
            40 => new StripButtonStep(FindEmptySpawner, strip => strip.GemSkipButton, GuideKind.ArrowFromBelow) { ChangesState = false },
            41 => new StoringStep { ChangesState = false, Then = [42] },
            42 => new ButtonStep(() => BoardScreen.InventoryButton.Node, GuideKind.Hand),
            43 => new StripButtonStep(FindItemToSell, strip => strip.SellButton, GuideKind.Hand)
            {
                ChangesState = false,
                When = () => Board.IsCellUnAvailable() && Player.BoardTask.GetTotalCompletedTaskCount() >= 25,
            },
            44 => new UndoStep { ChangesState = false },
            45 => new BubbleStep { ChangesState = false, Then = [46] },
            46 => new BubblePopStep { ChangesState = false },
            _ => null,
        };

    private static TutorialStepBase? Boosters(int index)
    {
        return index switch
        {
            47 => Press(BoosterType.Axe),
            48 => new BoosterTargetStep(BoosterType.Axe, BoosterTargetStep.ChooseToSplit),
            54 => Press(BoosterType.Wand),
            55 => new BoosterTargetStep(BoosterType.Wand, Enumerable.FirstOrDefault),
            56 => Press(BoosterType.Charger),
            57 => new BoosterTargetStep(BoosterType.Charger, BoosterTargetStep.ChooseToCharge),
            58 => Press(BoosterType.Dart),
            59 => new BoosterTargetStep(BoosterType.Dart, Enumerable.FirstOrDefault),
            _ => null,
        };

        BoosterButtonStep Press(BoosterType type) =>
            new(type)
            {
                ChangesState = false,
                IsRecorded = false,
                Then = [index + 1],
            };
    }

    private static TutorialStepBase? Screens(int index) =>
        index switch
        {
            60 or 65 => new SpeechStep { IsRecorded = false },
            119 => new HandedButtonStep(GuideKind.ArrowFromTheSide) { IsRecorded = false },
            120 => new HandedButtonStep(GuideKind.Hand) { Covers = [119] },
            121 => new HandedButtonStep(GuideKind.Hand),
            122 => new HandedButtonStep(GuideKind.ArrowFromAbove),
            124 => new JackpotIconStep(),
            125 => new JackpotStopStep { ChangesState = false },
            126 => new HandedButtonStep(GuideKind.ArrowFromAbove)
            {
                ChangesState = false,
                Beside = () => PopupManager.GetLastActivePopup<TimedFeatures.OrlanSafeMainPopup>()!.SliderArea,
            },
            131 => new HandedButtonStep(GuideKind.ArrowFromBelow),
            132 => new HandedButtonStep(GuideKind.ArrowFromAbove),
            133 => new HandedButtonStep(GuideKind.Hand),
            144 => new ButtonStep(() => BoardScreen.InventoryButton.Node, GuideKind.Hand)
            {
                IsRecorded = false,
                IsReported = false,
                When = () => IsArchiveLevelReached() && !TutorialController.Instance.IsLeft(144),
            },
            145 => new HandedButtonStep(GuideKind.ArrowFromAbove)
            {
                IsRecorded = false,
                IsReported = false,
                ChangesState = false,
                Then = [146],
            },
            146 => new HandedButtonStep(GuideKind.ArrowFromBelow) { ChangesState = false, Covers = [144, 145] },
            148 => new HomeButtonStep(home => home.MetaTasksButton) { When = () => Player.User.Level == 2 },
            149 => new HomeButtonStep(home => home.MetaPlayButton) { When = () => Player.User.Level == 2 },
            151 => new HandedButtonStep(GuideKind.ArrowFromBelow) { IsRecorded = false, When = () => Player.User.Level == 3 },
            152 => new HandedButtonStep(GuideKind.ArrowFromAbove) { ChangesState = false, Covers = [151] },
            _ => null,
        };

    private static Node? FindAvatar() => TopBar.AvatarButtonController?.Node;

    private static Node? FindFirstCloud() =>
        Node.Root.GetAllInChildren<BoardCloudItemController>(activeOnly: true).Find(cloud => cloud.UnlockLevel == 2)?.Node;

    private static bool IsDone(int step) => Player.IsTutorialStepCompleted(step);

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
