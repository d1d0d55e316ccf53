namespace VevazAzovaz.Tasks { public partial class ScrollableItem; public partial class BoardTaskItemController; }
