/*
 * Collects the clips of played sounds until a caller fetches them, which empties the list.
 */
namespace Workbench;

public partial class HeadlessGame
{
    private readonly List<string> _playedSounds = [];

    public string[] GetSoundsSinceLastCall()
    {
        string[] sounds = [.. _playedSounds];
        _playedSounds.Clear();
        return sounds;
    }

    protected override void RestartInSameProcess()
    {
        base.RestartInSameProcess();
        GameBoot.RestartGame();
        RecordSoundsAfterRestart().FireAndForget();
    }

    private async Task RecordSoundsAfterRestart()
    {
        // Waits without holding up the restart, until GameRoot exists and its main scene has
        // started; earlier sounds are not recorded.
        await Async.WaitUntil(() => AcceptsInput);
        RecordSounds();
    }

    private void RecordSounds() => GameRoot.SoundController.SoundPlayed += item => _playedSounds.Add(item.Clip);
}
