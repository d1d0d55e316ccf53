namespace RibbonRoom;

public interface IStartupProgress
{
    /// <summary>True as soon as features use the save. From then on, the save can only be replaced by restarting the game.</summary>
    bool AreFeaturesUsingSave { get; }

    bool IsInitializationFinished { get; }
}
