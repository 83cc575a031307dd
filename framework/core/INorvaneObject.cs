namespace Norvane;

/// <summary>Marks framework objects that may be cast with <c>As</c>.</summary>
public interface ICastableInterface;

/// <summary>Marks everything that belongs to the framework.</summary>
public interface INorvaneObject;

/// <summary>Marks anything that can be installed or shared as data: data sets, pools, services.</summary>
public interface IBindableData : ICastableInterface, INorvaneObject;
