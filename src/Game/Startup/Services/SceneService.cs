namespace RibbonRoom;

public abstract partial class SceneService : GameComponent, IGameService;
