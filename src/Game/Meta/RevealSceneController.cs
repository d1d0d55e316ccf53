namespace VevazAzovaz.Meta;

/// <summary>The stage on which a finished character is shown.</summary>
public abstract class RevealSceneController : BaseSubscriber
{
    public abstract void StartSpotlightAnimation(
        MetaTaskItem task, BoardEntity boardEntity, HomeUIController home, bool isFemale, Node character);
}
