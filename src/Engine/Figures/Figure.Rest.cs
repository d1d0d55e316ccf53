namespace Engine;

// Drawing a figure is dear, and one that only repeats itself need not always be drawn.
public sealed partial class Figure
{
    private float _owed;
    private double _repeatsSince;

    /// <summary>Nobody waits for the end of a clip, and no pose gives way to another.</summary>
    private bool OnlyRepeats =>
        (_mixFrom is null || _mixAge >= MixSeconds) && Array.TrueForAll(_tracks, entry => entry is null or { Loop: true, Next: null });

    /// <summary>Behind a popup a loop stands still. One that has been seen for a while, by somebody who touches nothing, goes on in larger steps.</summary>
    private bool MayWait()
    {
        if (!OnlyRepeats)
            _repeatsSince = Time.RealNow;
        else if (IsVeiled)
            return true;
        _owed += Time.Delta * Speed;
        return IsBetweenSteps(_repeatsSince);
    }
}
