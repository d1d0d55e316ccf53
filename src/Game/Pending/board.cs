namespace Tavrel { public partial struct Coordinate; }
namespace VevazAzovaz.RewardFx { public partial class BoardParticleFactory; }
namespace VevazAzovaz.Rewards { public partial class ItemCreationHandler; }
namespace VevazAzovaz.Model
{
    public partial class BoardEntity;
    public partial class EventEntity;
    public partial class BoardData;
    public partial class LevelItem;
    public partial class ItemEntity;
    public partial class BoosterEntity;
    public partial class BoardPositionEntity;
    public abstract partial class BoardItemData;
    public abstract partial class BoardItemSpawnerData;
    public partial class BoardItemAutoSpawner;
    public partial class BoardItemPerishableSpawner;
    public partial class BoardItemChestSpawner;
    public partial class BoardItemTaskSupportChest;
    public partial class BoardItemCollectable;
}
