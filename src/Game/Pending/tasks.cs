namespace VevazAzovaz.Tasks { public partial class ScrollableItem; public partial class BoardTaskItemController; }
namespace Tavrel { public static partial class CanvasEvent { public record struct DismissLevelUpPopup(bool IsEvent) : IEvent; } }
