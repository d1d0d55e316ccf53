namespace VevazAzovaz.Screens { public partial class ArchivePopup : BasePopup { public override string GetName() => ""; } }
namespace VevazAzovaz.Popups { public static partial class PopupManager { public static void EnqueueArchivePopup(ItemLinkModel link) { } } }
