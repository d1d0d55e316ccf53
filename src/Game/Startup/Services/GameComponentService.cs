namespace RibbonRoom;

public abstract partial class GameComponentService : GameComponent, IGameService;
