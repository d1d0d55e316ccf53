namespace RibbonRoom;

/// <summary>A game component that other classes can find through the <see cref="ServiceLocator"/>.</summary>
public abstract partial class GameComponentService : GameComponent, IGameService;
