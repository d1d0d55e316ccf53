/*
 * Maps board and level events to PlaySound calls. BoardInitialized has to come first: until it
 * stores the settings, PlaySound returns without playing.
 */
namespace RibbonRoom;

// Plays the sounds for events on the board.
public sealed partial class SoundController
    : IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.SpawnStarted>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>
{
    private const float LevelUpSoundDelaySeconds = 1;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _settingsEntity = e.PlayerSave.Settings;
        MusicPlayer.IsMuted = _settingsEntity.IsMusicMuted;
    }

    public void OnEvent(BoardEvents.SpawnStarted e) => PlaySound(Sounds.BoardItemSpawn);

    public void OnEvent(BoardEvents.PutRewardOnBoard e) => PlaySound(Sounds.ItemMovedToBoard);

    /// <summary>
    /// Muting is read when the delay ends, so a player who mutes within that second hears no
    /// level-up sound.
    /// </summary>
    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e) =>
        DelayedFunctionRunner.RunFunctionWithDelay(LevelUpSoundDelaySeconds, () => PlaySound(Sounds.LevelUp));
}
