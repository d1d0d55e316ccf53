namespace VevazAzovaz.Screens { public partial class CameraController { public bool IsGameplayCameraActive() => false; } }
namespace VevazAzovaz.Screens { public partial class GameplayContextService { public void ArrangeGameplayStatus(bool enableGameplay, bool sendEvent) { } } }
namespace VevazAzovaz.Startup { public sealed partial class ScreenNavigator { public ScreenType CurrentScreen { get; set; } } }
