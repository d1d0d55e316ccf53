/*
 * Base for game components that can be registered as services.
 */
namespace RibbonRoom;

public abstract class SceneService : GameComponent, IGameService;
