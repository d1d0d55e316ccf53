namespace Tavrel { public partial struct Coordinate; }
namespace VevazAzovaz.RewardFx { public partial class BoardParticleFactory; }
