namespace RibbonRoom;

/// <summary>What <see cref="CloudSaves"/> needs of the running game to replace its save.</summary>
public interface IGameWithReplaceableSave
{
    /// <summary>True as soon as features use the save. From then on, the save can only be replaced by restarting the game.</summary>
    bool AreFeaturesUsingSave { get; }

    /// <summary>Loads the save from the disk.</summary>
    void LoadSave();

    Task WaitUntilRestartInterruptsNothing();

    void RestartApp();
}
