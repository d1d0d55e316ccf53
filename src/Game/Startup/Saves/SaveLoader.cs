/*
 * Fills the SaveStore from disk before the clock correction and the content downloader use the
 * result.
 */
namespace RibbonRoom;

/// <summary>Loads the player's save from the disk.</summary>
public sealed class SaveLoader(SaveStore saveStore, ClockCorrection clockCorrection, ContentDownloader contentDownloader)
{
    public bool IsSaveLoaded { get; private set; }

    public void LoadSave()
    {
        saveStore.Load(CurrentGame.MainBoardData);
        // Set even if no save was found and PlayerSave is null.
        IsSaveLoaded = true;
        Log.RunAndLogErrors(clockCorrection.AdjustLoadedSaveToClock);
        contentDownloader.Initialize(saveStore.PlayerSave);
    }
}
