namespace VevazAzovaz.Screens { public partial class CameraController { public record struct MetaCameraType(string Name, float ZoomInDuration, float ZoomOutDuration, float ZoomInScaler, float ZoomInOffsetY); } }
namespace VevazAzovaz.Rewards { public partial class RewardData; }
namespace VevazAzovaz.Model { public partial class BoardEntity { public MetaEntity Meta = null!; public UserEntity User = null!; } public partial class UserEntity { public int Level; } }
