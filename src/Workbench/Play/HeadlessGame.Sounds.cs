namespace Workbench;

public partial class HeadlessGame
{
    private readonly List<string> _sounds = [];

    /// <summary>The clips of the sound effects that were played since this was last asked.</summary>
    public string[] TakeSounds()
    {
        string[] sounds = [.. _sounds];
        _sounds.Clear();
        return sounds;
    }

    protected override void BootAnew()
    {
        base.BootAnew();
        ListenAgain().Forget();
    }

    private async Task ListenAgain()
    {
        await Async.Until(() => TakesInput);
        Listen();
    }

    private void Listen() => Master.SoundController.Played += item => _sounds.Add(item.Clip);
}
