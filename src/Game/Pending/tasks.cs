namespace VevazAzovaz.Tasks { public partial class ScrollableItem; public partial class BoardTaskItemController; }
namespace VevazAzovaz.Model { public partial class UserEntity; }
namespace VevazAzovaz.Rewards { public partial class RegularReward; }
namespace VevazAzovaz.Rewards { public enum CurrencyType { COIN, ENERGY, GEM } }
namespace Tavrel { public static partial class CanvasEvent { public record struct DismissLevelUpPopup(bool IsEvent) : IEvent; } }
