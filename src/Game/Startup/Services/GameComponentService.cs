namespace RibbonRoom;

/// <summary>A component that others find through the service locator.</summary>
public abstract partial class GameComponentService : GameComponent, IGameService;
