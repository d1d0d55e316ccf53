namespace VevazAzovaz.Model
{
    public partial class BoardPositionData;
    public partial class LevelData;
    public partial class VeskNewSpawnerConfig { public bool IsDefault; }
    public enum SpawnerState { NO_CAPACITY, SMALL_CAPACITY, BIG_CAPACITY, NON_INITIALIZED }
}
namespace VevazAzovaz.Rewards
{
    public partial class BoosterReward;
    public partial class DailyRewardData;
    public partial class GameItemReward;
    public partial class GameMainReward;
    public partial class GameRangeBasedChestReward;
    public partial class GenericRewardProbability;
    public partial class VeskItemRewardConvertConfig { public string? FeatureItemSetIDLevel, GameItemSetIDLevel; }
    public enum GameRewardType { None, MainReward, Item, Collectable, Booster, UnlimitedEnergy, RecurringEventCurrency }
    public interface IReward { GameRewardType RewardType { get; } }
}
namespace VevazAzovaz.TimedFeatures { public enum FeatureType { RecurringEvent } }
namespace Tavrel
{
    
}
