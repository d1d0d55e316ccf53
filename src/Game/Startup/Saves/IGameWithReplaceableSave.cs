namespace RibbonRoom;

/// <summary>What <see cref="CloudSaves"/> needs of the running game to replace its save.</summary>
public interface IGameWithReplaceableSave : IStartupProgress
{
    /// <summary>Loads the save from the disk.</summary>
    void LoadSave();

    Task WaitUntilRestartInterruptsNothing();

    void RestartApp();
}
