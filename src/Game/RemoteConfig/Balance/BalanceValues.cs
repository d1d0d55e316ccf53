namespace VevazAzovaz.RemoteConfig;

/// <summary>The whole balance. Its records are shared by everybody: copy one before changing it.</summary>
public class BalanceValues
{
    public BalanceEnergyRefillCostModel BalanceEnergyRefillCost = new();
    public BalanceRewardedAdConfigModel BalanceRewardedAdConfig = new();
    public BalanceShopConfigModel BalanceShopConfig = new();
    public BalanceOrlansSafeConfigModel BalanceOrlansSafeConfig = new();
    public BalanceCollectableConfigModel BalanceCollectableConfig = new();
    public BalanceEndlessConfigModel BalanceEndlessConfig = new();
    public VeskModelSeasonPassConfig BalanceSeasonPassConfig = new();
    public BalanceInitialBoardModel BalanceInitialBoardConfig = new();
    public BalanceMetaTaskConfigModel BalanceMetaTaskConfig = new();
    public BalanceLevelRewardConfigModel BalanceLevelRewardConfig = new();
    public VeskBoosterConfigModel BalanceBoosterConfig = new();
    public BalanceBoardTaskConfigModel BalanceBoardTaskConfig = new();
    public BalanceCalendarConfigModel BalanceCalendarConfig = new();
    public BalanceChestConfigModel BalanceChestConfig = new();
    public BalanceSpawnerConfigModel BalanceSpawnerConfig = new();
    public List<BalanceProgressiveConfigModel> BalanceProgressiveConfigModels = [];
    public VeskSpecialTaskConfig BalanceSpecialTask = new();
    public VeskTimeLimitedTaskConfig BalanceTimeLimitedTask = new();

    // An event board brings its own bubbles and item sets, so these two are read through the properties below.
    public BalanceBubbleConfigModel MainBoardBubbleConfig = new();
    public BalanceItemSetConfigModel MainBoardItemSetConfig = new();

    public BalanceBubbleConfigModel BalanceBubbleConfig => ShownEventBoard?.BubbleConfig ?? MainBoardBubbleConfig;
    public BalanceItemSetConfigModel BalanceItemSetConfig => ShownEventBoard?.ItemSetConfig ?? MainBoardItemSetConfig;

    private static EventBoardConfigItem? ShownEventBoard =>
        Live.ShownBoard?.BoardData?.EventData is { } board ? Live.Features?.BoardEventHandler.GetEventBoardConfigItem(board.Index) : null;
}
