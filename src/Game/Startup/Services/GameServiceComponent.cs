namespace RibbonRoom;

public abstract partial class GameServiceComponent : GameComponent, IGameService;
