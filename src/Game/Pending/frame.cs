namespace VevazAzovaz.Model { public partial class BoardEntity; }
namespace VevazAzovaz.Board { public partial class ItemController; }
