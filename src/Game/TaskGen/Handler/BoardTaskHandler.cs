/*
 * Holds the state that the slot logic shares (configuration, selected level and tier,
 * controllers), offers lookups over it, and puts finished tasks on the board through Open. The
 * configuration is fixed in the constructor, while the other fields start as null. Lookups such as
 * TotalSlots, FindModel and Entity answer with zero or null until then, whereas User needs a board
 * controller to be there.
 */
namespace RibbonRoom;

/// <summary>
/// Keeps the main board's slots for generated tasks filled. A slot holds a task, rests on a cooldown or is free; a backup spares it the rest.
/// </summary>
public partial class BoardTaskHandler
{
    private const int BackupsWithoutTier = 10;

    private readonly DynamicBoardTaskConfig? _config;
    private BoardTaskController? _controller;
    private BoardController? _boardController;
    private BoardTaskLevelModel? _levelConfig;
    private TaskTierConfig? _tierConfig;
    private TaskContentGenerator? _taskContentGenerator;
    private GlickoRatingHandler? _glickoRatingHandler;

    public BoardTaskHandler(DynamicBoardTaskConfig? config)
    {
        // Without a configuration no event is raised, and the handler stays usable:
        // DynamicTaskLevel gives 0 and IsConfigEnabled gives false.
        if ((_config = config) == null)
            return;
        EventBus<ReportEvent.BoardTaskConfig>.Raise(
            new(
                _config.IsDefault,
                _config.ControlVersion,
                _config.DynamicTaskInitialLevel,
                _config.BoardSweepTriggerSurplus,
                _config.SweeperTaskRequestCount,
                _config.EnergyGemIndex,
                _config.GlobalResetTasksVersion,
                _config.GlobalResetCountdownVersion
            )
        );
    }

    public DynamicBoardTaskConfig? Config => _config;

    public virtual int DynamicTaskLevel => _config?.DynamicTaskInitialLevel ?? 0;

    public virtual bool IsConfigEnabled => _config is { Enabled: true };

    public BoardTaskLevelModel? CurrentLevelConfig => _levelConfig;

    public TaskTierConfig? CurrentTierConfig => _tierConfig;

    public int TotalSlots
    {
        get
        {
            int total = 0;
            // With no tier selected the comparison with null is false, so the loop never runs and
            // the total is 0. Slot counts of 2, 3 and 1 give 6.
            for (int i = 0; i < _tierConfig?.TaskTypes?.Count; i++)
                total += _tierConfig.TaskTypes[i].SlotCount;
            return total;
        }
    }

    private static long Now => DateUtils.CurrentMillisecond();

    private BoardTaskEntity? Entity => _boardController.IsAlive() ? _boardController.BoardEntity?.BoardTask : null;

    private UserEntity User => _boardController!.BoardEntity.User;

    private int BackupMaximum => _tierConfig?.BackupTaskCount ?? BackupsWithoutTier;

    /// <summary>
    /// Either flag is enough. With no entity both patterns fail, and the answer is false.
    /// </summary>
    public bool AreXpRewardSettingsActive() => Entity is { DynamicTaskEnabled: true } or { LevelStartConfigEnabled: true };

    public GlickoRatingHandler? GetGlickoRatingHandler() => _glickoRatingHandler;

    public void OnNewDay() => CurrentGame.Player!.BoardTask.DailyShortTaskCount = 0;

    public BoardTaskDifficultyTypeModel? FindModel(BoardTaskDifficultyType type)
    {
        // The first entry of the wanted type wins; with no tier or no such entry the result is
        // null.
        for (int i = 0; i < _tierConfig?.TaskTypes?.Count; i++)
        {
            if (_tierConfig.TaskTypes[i].DifficultyType == type)
                return _tierConfig.TaskTypes[i];
        }
        return null;
    }

    private static int CountSlotHolders(List<BoardTaskItem> tasks)
    {
        int count = 0;
        foreach (var task in tasks)
            count += task.HoldsSlot ? 1 : 0;
        return count;
    }

    private static int CountCooldowns(BoardTaskEntity entity, BoardTaskDifficultyType difficulty) =>
        entity.SlotCooldowns.Count(cooldown => cooldown.Difficulty == difficulty);

    /// <summary>
    /// The task joins the list before the save is requested, so that the save can include it.
    /// Showing the newcomers comes last and needs a live controller; without one the task is opened
    /// all the same.
    /// </summary>
    private void Open(BoardTaskEntity entity, BoardTaskItem task)
    {
        entity.ActiveTasks.Add(task);
        TaskServices.MarkGoalsSeen(task);
        EventBusRaiser.SaveBoard();
        if (_controller.IsAlive())
            _controller.ShowNewcomers();
    }
}
