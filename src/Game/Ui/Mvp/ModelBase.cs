namespace VevazAzovaz.Ui;

/// <summary>A widget's data, which knows its presenter.</summary>
public class ModelBase<P>(P presenterBase) : IModel
    where P : IPresenter
{
    protected readonly P presenterBase = presenterBase;
}
