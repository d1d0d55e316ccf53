namespace RibbonRoom;

public class TestersConfig
{
    public List<TesterDevice> Testers = [];

    public bool IsTester(string advertisingId) => Testers.Exists(tester => tester.TesterID == advertisingId);
}

/// <summary>A tester's advertising id, with a name that identifies the tester.</summary>
public class TesterDevice
{
    public string Name = "";
    public string TesterID = "";
}
